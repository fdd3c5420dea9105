import { expect, test } from 'vitest';
import { readSettings } from '../../host/settings';
import { cookieDomain, currentBrand, loadSettings, primaryColor, settings } from './settings';

const load = (changes: Readonly<Record<string, string | undefined>>) =>
  loadSettings({ ...readSettings('korvan'), ...changes });

test('the settings of both brands have the same names, and no required setting is missing', () => {
  const names = ['korvan', 'sorvi'].map((brand) => {
    loadSettings(readSettings(brand));
    expect(currentBrand().toLowerCase()).toBe(brand);
    return Object.keys(settings).sort();
  });
  expect(names[0]).toEqual(names[1]);
});

test('loadSettings() names all missing settings in one error', () => {
  expect(() => load({ API_URL: '', VERIFY_SALT: undefined })).toThrow(/: API_URL, VERIFY_SALT$/);
});

test.each([
  ['KoRvan', 'korvan'],
  ['SoRvi', 'sorvi'],
  ['korvan', 'sorvi'],
  [undefined, 'sorvi'],
])('APP_FLAVOR %s selects the brand %s', (APP_FLAVOR, brand) => {
  load({ APP_FLAVOR });
  expect(currentBrand()).toBe(brand);
});

test.each([
  ['0xFF1F70EB', '#1f70ebff'],
  ['4280250603', '#1f70ebff'],
  ['blue', undefined],
  [undefined, undefined],
])('PRIMARY_COLOR %s becomes the CSS colour %s', (PRIMARY_COLOR, color) => {
  load({ PRIMARY_COLOR });
  expect(primaryColor()).toBe(color);
});

test("cookieDomain() returns the API's host without its first part", () => {
  load({ API_URL: 'https://api.korvan.example/' });
  expect(cookieDomain()).toBe('.korvan.example');
});

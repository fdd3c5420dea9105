import { beforeEach, expect, test } from 'vitest';
import { language } from '#/base/i18n';
import { loadSettings } from '#/base/settings';
import { type Host, setHost } from '#/platform/host';
import { readSettings } from '../../host/settings';
import { currentLanguageType, nearestLanguage, setDefaultLanguage, setLanguage } from './language';
import { preferences } from './preferences';

const CHOICE = 'resource_module_key_language_setting';

beforeEach(async () => {
  setHost({ readFile: async () => null, writeFile: async () => undefined } as unknown as Host);
  await preferences.open();
});

test.each([
  ['zh-TW', 'zh-CN'],
  ['zh-Hant-HK', 'zh-HK'],
  ['zh', 'zh-CN'],
  ['en-AU', 'en-US'],
  ['ja-JP', 'zh-CN'],
  ['ja-HK', 'zh-HK'],
])('nearestLanguage() for a device set to %s is %s', (locale, expected) => {
  expect(nearestLanguage(locale)).toBe(expected);
});

test.each([
  ['sorvi', 'zh-HK', 'zh-HK', 'zhHK'],
  ['sorvi', 'zh-XX', 'zh-CN', undefined],
  ['korvan', 'zh-HK', 'zh-CN', 'zhHK'],
])(
  'for the brand %s and the stored choice %s, the app starts in %s',
  async (brand, stored, started, type) => {
    loadSettings(readSettings(brand));
    await preferences.setString(CHOICE, stored);
    await setDefaultLanguage();
    expect([language.value, currentLanguageType(), preferences.getString(CHOICE)]).toEqual([
      started,
      type,
      stored,
    ]);
  },
);

test('setLanguage() changes the language at once; "system" selects the language of the device', async () => {
  loadSettings(readSettings('korvan'));
  await setLanguage('zhHK');
  expect([language.value, preferences.getString(CHOICE)]).toEqual(['zh-HK', 'zh-HK']);
  await setLanguage('system');
  expect([language.value, preferences.getString(CHOICE), currentLanguageType()]).toEqual([
    'zh-CN',
    '',
    'system',
  ]);
});

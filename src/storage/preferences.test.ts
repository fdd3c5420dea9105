import { beforeEach, expect, test, vi } from 'vitest';
import { type Host, HostError, setHost } from '#/platform/host';
import { appState, preferences } from './preferences';

let file: string | null = null;
const writeFile = vi.fn<Host['writeFile']>();

/** Opens the preferences like the next start of the app. */
async function restart(): Promise<void> {
  setHost({
    readFile: async () => (file === null ? null : new TextEncoder().encode(file)),
    writeFile,
  } as unknown as Host);
  await preferences.open();
}

beforeEach(() => {
  file = null;
  writeFile.mockReset().mockImplementation(async ({ bytes }) => {
    await Promise.resolve();
    file = new TextDecoder().decode(bytes);
  });
});

test('before preferences.open(), all values are missing and nothing can be stored', async () => {
  expect(preferences.getString('oaid', 'none')).toBe('none');
  expect(preferences.getObjectList('AppMenus1')).toBeUndefined();
  expect(await preferences.setBool('is_login', true)).toBe(false);
  expect(writeFile).not.toHaveBeenCalled();
});

test('stored values can be read after a restart', async () => {
  await restart();
  await Promise.all([
    preferences.setBool('is_login', true),
    preferences.setStringList('cache_key_shop_near_query', ['a', 'b']),
    preferences.setObjectList('AppMenus1', [{ id: 1 }]),
    preferences.setString('oaid', 'x'),
    preferences.remove('oaid'),
  ]);
  expect(writeFile).toHaveBeenCalledOnce();

  await restart();
  expect(preferences.getBool('is_login')).toBe(true);
  expect(preferences.getStringList('cache_key_shop_near_query')).toEqual(['a', 'b']);
  expect(preferences.getObjectList('AppMenus1')).toEqual([{ id: 1 }]);
  expect(preferences.getString('oaid')).toBe('');
});

test('if a value changes while the preferences are being written, the next write saves the new value', async () => {
  await restart();
  let finish!: () => void;
  writeFile.mockReturnValueOnce(new Promise((done) => (finish = done)));
  const first = preferences.setBool('is_login', true);
  await vi.waitFor(() => expect(writeFile).toHaveBeenCalledOnce());

  void preferences.setString('kv_jsfs', '1');
  const last = preferences.setString('kv_jsfs', '2');
  expect(preferences.getString('kv_jsfs')).toBe('2');
  finish();
  await first;
  expect(await last).toBe(true);
  expect(file).toContain('"kv_jsfs":"2"');
  expect(writeFile).toHaveBeenCalledTimes(2);
});

test('a value that could not be written is saved together with the next value', async () => {
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  await restart();
  writeFile.mockRejectedValueOnce(new HostError('refused'));
  expect(await preferences.setString('oaid', 'x')).toBe(false);
  expect(await preferences.setBool('is_login', true)).toBe(true);
  expect(file).toContain('oaid');
  complaint.mockRestore();
});

test('damaged values count as missing', async () => {
  file = '{"AppMenus1":["{\\"id\\":1}","{oops"],"is_login":"yes","app_mode":"other"}';
  await restart();
  expect(preferences.getObjectList('AppMenus1')).toEqual([{ id: 1 }]);
  expect(preferences.getBool('is_login')).toBe(false);
  expect(appState.appMode).toBe('visitor');

  file = '{"is_login":tr';
  await restart();
  expect(preferences.getBool('is_login')).toBe(false);
});

test('appState.hasConsent is true only after the user has accepted the privacy agreement, which sets the app mode "normal"', async () => {
  await restart();
  expect(appState.hasConsent).toBe(false);
  await appState.setAppMode('normal');
  expect(appState.hasConsent).toBe(true);
});

import { beforeEach, expect, test, vi } from 'vitest';
import { type Host, HostError, useHost } from '#/platform/host';
import { AppData, KVStorage } from './preferences';

let file: string | null = null;
const writeFile = vi.fn<Host['writeFile']>();

/** What the app finds after its next start. */
async function restart(): Promise<void> {
  useHost({
    readFile: async () => (file === null ? null : new TextEncoder().encode(file)),
    writeFile,
  } as unknown as Host);
  await KVStorage.preInit();
}

beforeEach(() => {
  file = null;
  writeFile.mockReset().mockImplementation(async ({ bytes }) => {
    await Promise.resolve();
    file = new TextDecoder().decode(bytes);
  });
});

test('nothing is there and nothing is kept before the store is open', async () => {
  expect(KVStorage.getString('oaid', 'none')).toBe('none');
  expect(KVStorage.getObjectList('AppMenus1')).toBeUndefined();
  expect(await KVStorage.setBool('is_login', true)).toBe(false);
  expect(writeFile).not.toHaveBeenCalled();
});

test('values outlive the app', async () => {
  await restart();
  await Promise.all([
    KVStorage.setBool('is_login', true),
    KVStorage.setStringList('cache_key_shop_near_query', ['a', 'b']),
    KVStorage.setObjectList('AppMenus1', [{ id: 1 }]),
    KVStorage.setString('oaid', 'x'),
    KVStorage.remove('oaid'),
  ]);
  expect(writeFile).toHaveBeenCalledOnce();

  await restart();
  expect(KVStorage.getBool('is_login')).toBe(true);
  expect(KVStorage.getStringList('cache_key_shop_near_query')).toEqual(['a', 'b']);
  expect(KVStorage.getObjectList('AppMenus1')).toEqual([{ id: 1 }]);
  expect(KVStorage.getString('oaid')).toBe('');
});

test('what changes during a write waits for the next one', async () => {
  await restart();
  let finish!: () => void;
  writeFile.mockReturnValueOnce(new Promise((done) => (finish = done)));
  const first = KVStorage.setBool('is_login', true);
  await vi.waitFor(() => expect(writeFile).toHaveBeenCalledOnce());

  void KVStorage.setString('kv_jsfs', '1');
  const last = KVStorage.setString('kv_jsfs', '2');
  expect(KVStorage.getString('kv_jsfs')).toBe('2');
  finish();
  await first;
  expect(await last).toBe(true);
  expect(file).toContain('"kv_jsfs":"2"');
  expect(writeFile).toHaveBeenCalledTimes(2);
});

test('a failed write says so, and its value goes with the next one', async () => {
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  await restart();
  writeFile.mockRejectedValueOnce(new HostError('refused'));
  expect(await KVStorage.setString('oaid', 'x')).toBe(false);
  expect(await KVStorage.setBool('is_login', true)).toBe(true);
  expect(file).toContain('oaid');
  complaint.mockRestore();
});

test('what is damaged counts as absent', async () => {
  file = '{"AppMenus1":["{\\"id\\":1}","{oops"],"is_login":"yes","app_mode":"other"}';
  await restart();
  expect(KVStorage.getObjectList('AppMenus1')).toEqual([{ id: 1 }]);
  expect(KVStorage.getBool('is_login')).toBe(false);
  expect(AppData.appMode).toBe('visitor');

  file = '{"is_login":tr';
  await restart();
  expect(KVStorage.getBool('is_login')).toBe(false);
});

test('consent makes the full app', async () => {
  await restart();
  expect(AppData.isAppGranted).toBe(false);
  await AppData.setAppMode('normal');
  expect(AppData.isAppGranted).toBe(true);
});

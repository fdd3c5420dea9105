/*
 * Checks how authenticator accounts are added, encrypted, listed, backed up and restored, and how
 * the clock is synchronised. Accounts go in through the form, a link or a backup file, and the
 * tests compare what comes back with the stored rows and keys. Each test starts with a host on a
 * new folder, so no rows or keys carry over. Failures are simulated by replacing single methods of
 * that host, by filling its storage or by deleting its key.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadSettings } from '#/base/settings';
import { host, HostError, setHost, type SqlRow } from '#/platform/host';
import { readSettings } from '../../../host/settings';
import { deskHost, fillStorage, newFolder } from '../../../tests/desk';
import { accountWithSecret, getAuthenticatorAccounts } from './accounts';
import { makeBackup, restoreBackup } from './backup';
import { addFromForm, addFromLink, changeAccount, removeAccount } from './changes';
import { currentTime, syncClock } from './clock_sync';
import { encrypt } from './encryption';

/**
 * The form accepts this only in upper case: the same letters in lower case are refused with code
 * 422 below.
 */
const SECRET = 'GEZDGNBVGY3TQOJQ';
const OTHER = 'JBSWY3DPEHPK3PXP';
const FILE = 'korvan_mfa_otp_service.db';

beforeEach(() => {
  const settings = readSettings('korvan');
  loadSettings(settings);
  // A new folder also means that row ids start at 1 again, which removeAccount(1) and the ids in
  // the backup test rely on.
  setHost(deskHost(settings, newFolder()));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const all = async () => (await getAuthenticatorAccounts()).services.map(({ name, secret }) => [name, secret]);
/**
 * Goes straight to the host, so the cells are seen as they are stored, still encrypted.
 */
const rows = async (sql = 'select * from services') =>
  (await host.sql({ file: FILE, statements: [{ sql }] }))[0] as readonly SqlRow[];
/**
 * The rows stay in the database, but what was encrypted with this key can no longer be read.
 */
const loseKey = () => host.writeSecret({ name: 'mfa_aes_key', value: null });

test('accounts that are added at the same time are encrypted with the same key', async () => {
  const names = ['a', 'b', 'c'];
  // All three start before a key exists. If each made its own key, only the accounts that match
  // the stored one could be decrypted, and the others would turn up in `unreadable`.
  await Promise.all(names.map((name) => addFromForm(name, SECRET)));
  const { services, unreadable } = await getAuthenticatorAccounts();
  expect([services.map(({ name }) => name).toSorted(), unreadable]).toEqual([names, []]);
});

test('accounts can be added, changed and deleted, but the same account is stored only once', async () => {
  const link = `otpauth://totp/ACME:ann?secret=${SECRET}&issuer=ACME`;
  expect(await addFromLink(link)).toEqual({ code: 200 });
  // Adding a duplicate counts as success, but the list below still has only one "ann".
  expect(await addFromLink(link)).toEqual({ code: 200 });
  expect(await addFromForm(' ben ', OTHER)).toEqual({ code: 200 });
  expect(await all()).toEqual([
    ['ann', SECRET],
    ['ben', OTHER],
  ]);

  const ben = (await accountWithSecret(OTHER))!;
  // "ben" takes over the secret that "ann" still has. This is allowed because the names differ: a
  // secret alone doesn't identify an account.
  expect(await changeAccount(ben.id!, 'bea', SECRET)).toEqual({ code: 200 });
  expect(await removeAccount(1)).toEqual({ code: 200 });
  expect(await all()).toEqual([['bea', SECRET]]);
});

test('the secret of an invalid account is neither stored nor logged', async () => {
  vi.stubEnv('MODE', 'development');
  const log = vi.spyOn(console, 'debug').mockImplementation(() => undefined);
  expect(await addFromLink(`https://x.example/?secret=${SECRET}`)).toEqual({ code: 400 });
  // "%?s" isn't a valid escape, so decoding throws an error and the parser continues with an empty
  // text, which matches no link.
  expect(await addFromLink(`otpauth://totp/100%?secret=${SECRET}`)).toEqual({ code: 400 });
  expect(await addFromForm('a', SECRET.toLowerCase())).toEqual({ code: 422 });
  expect(await addFromLink(`otpauth://totp/a?secret=${SECRET}&digits=5`)).toEqual({ code: 504 });
  // From here on the key can't be read. Adding reports this as code 500, but listing the accounts
  // rejects.
  host.readSecret = () => Promise.reject(new HostError('refused'));
  expect(await addFromForm('a', SECRET)).toEqual({ code: 500 });
  await expect(getAuthenticatorAccounts()).rejects.toThrow(HostError);
  // Even the tables are missing, so none of the failed attempts has left anything in the database.
  expect(await rows('select * from sqlite_master')).toEqual([]);
  // Without this count, the next check would also pass if nothing had been logged at all. That
  // check ignores case because the secret was also passed in lower case.
  expect(log).toHaveBeenCalledTimes(6);
  expect(JSON.stringify(log.mock.calls)).not.toMatch(new RegExp(SECRET, 'i'));
});

test("codes can be read even if the device's storage is full", async () => {
  // Nothing has been stored yet, so this covers the first start on a full device: the list is
  // empty instead of an error.
  fillStorage(host);
  expect(await all()).toEqual([]);

  // The first device is full, so a second one is needed to store an account before the storage
  // runs out.
  setHost(deskHost(readSettings('korvan'), newFolder()));
  await addFromForm('ann', SECRET);
  fillStorage(host);
  expect(await all()).toEqual([['ann', SECRET]]);
  const asked = (host.clockOffset = vi.fn(async () => 7000));
  await syncClock(new AbortController().signal);
  expect(asked).toHaveBeenCalledOnce();

  vi.useFakeTimers();
  asked.mockRejectedValue(new HostError('unreachable'));
  // Not awaited yet: with fake timers, the pauses between attempts end only when the timers are
  // run.
  const tried = syncClock(new AbortController().signal);
  await vi.runAllTimersAsync();
  await tried;
  expect(currentTime() - Date.now(), 'the measured offset is kept').toBe(7000);
});

test('a new row has the format that all versions of the app can read', async () => {
  await addFromForm('ann', SECRET);
  const [row] = await rows();
  expect(row).toMatchObject({
    info: '',
    auth_type: 'TOTP',
    period: 30,
    digits: 6,
    hotp_counter: 1,
    algorithm: 'SHA1',
    is_deleted: 0,
    source: 'Manual',
    backup_sync_status: 'NOT_SYNCED',
  });
  expect(await rows('pragma user_version')).toEqual([{ user_version: 1 }]);

  const key = (await host.readSecret({ name: 'mfa_aes_key' }))!;
  // The 64 hex digits aren't decoded. The first 32 characters serve directly as the 32 bytes of
  // the AES-256 key. The cell holds the IV and the encrypted text, both in base64, with "|"
  // between them.
  expect(key).toMatch(/^[0-9a-f]{64}$/);
  const [iv, cell] = (row!.secret as string).split('|').map((part) => Buffer.from(part, 'base64'));
  const cipher = createDecipheriv('aes-256-cbc', key.slice(0, 32), iv!);
  expect(cipher.update(cell!, undefined, 'utf8') + cipher.final('utf8')).toBe(SECRET);
});

test("accounts that can't be decrypted can be restored from a backup", async () => {
  await addFromForm('ann', SECRET);
  await addFromForm('ben', OTHER);
  const backup = (await makeBackup('password'))!;
  // The next account gets a new key. "ann" and "ben" stay encrypted with the lost one, so they
  // become the two unreadable rows.
  await loseKey();
  await addFromForm('new', SECRET);
  // This row has an encrypted name but a plain secret, and its key doesn't come from the device.
  // It must remain readable after the device's key is lost.
  const older = encrypt('older', 'sandbox-mfa-key-');
  await rows(
    `insert into services (secret, name, updated_at, source) values ('${OTHER}', '${older}', 1, 'Manual')`,
  );

  expect(await all()).toEqual([
    ['new', SECRET],
    ['older', OTHER],
  ]);
  expect((await getAuthenticatorAccounts()).unreadable).toHaveLength(2);

  // The unreadable rows don't count as existing accounts: both are added again, and afterwards no
  // unreadable row is left.
  expect(await restoreBackup(backup, 'password')).toEqual({ added: ['ann', 'ben'], refused: [] });
  expect(await all()).toEqual([
    ['ann', SECRET],
    ['ben', OTHER],
    ['new', SECRET],
    ['older', OTHER],
  ]);
  expect((await getAuthenticatorAccounts()).unreadable).toEqual([]);
});

/**
 * Calculates the key as other programs do that read these backup files: the bytes of the password, padded with zeros or
 * cut.
 */
const foreignKey = (password: string, bytes: number) =>
  Buffer.concat([Buffer.from(password), Buffer.alloc(32)], bytes);

/**
 * Digits, counter and algorithm differ from the values of a new row, so a field that is lost on
 * the way would be noticed.
 */
const entry = {
  id: 4,
  secret: SECRET,
  name: 'ann@x.example',
  info: null,
  authType: 1,
  link: null,
  issuer: 'ACME',
  period: 30,
  digits: 8,
  hotpCounter: 9,
  algorithm: 2,
  isDeleted: false,
  updatedAt: 1_700_000_000_000,
  source: 0,
  backupSyncStatus: 1,
};

// The number is the key length in bytes. 8 bytes are padded to 16 and 20 bytes to 24. The last
// password has 12 characters of 3 bytes each in UTF-8, and these 36 bytes are cut to 32.
test.each([
  ['password', 16],
  ['password of 20 bytes', 24],
  ['密码密码密码密码密码密码', 32],
])('backup files with the password "%s" can be exchanged with other programs', async (password, bytes) => {
  // The file has no header: the first 16 bytes are the IV, and the rest is the encrypted JSON.
  const encrypted = (content: unknown) => {
    const iv = randomBytes(16);
    const cipher = createCipheriv(`aes-${bytes * 8}-cbc`, foreignKey(password, bytes), iv);
    return Buffer.concat([iv, cipher.update(JSON.stringify(content)), cipher.final()]);
  };
  // Without accounts there is no backup.
  expect(await makeBackup(password)).toBeUndefined();
  const file = encrypted([
    entry,
    { ...entry, secret: OTHER }, // another account with the same name
    { ...entry, name: 'bad secret', secret: 'small' },
    { ...entry, name: 'bad digits', digits: 5 },
  ]);
  // An invalid entry is refused by name and doesn't stop the others.
  expect(await restoreBackup(file, password)).toEqual({
    added: ['ann@x.example', 'ann@x.example'],
    refused: ['bad secret', 'bad digits'],
  });

  const own = (await makeBackup(password))!;
  const cipher = createDecipheriv(`aes-${bytes * 8}-cbc`, foreignKey(password, bytes), own.subarray(0, 16));
  const content = cipher.update(own.subarray(16), undefined, 'utf8') + cipher.final('utf8');
  // The ids are those of the new rows, not the 4 from the file, and null has become an empty text.
  expect(JSON.parse(content)).toEqual([
    { ...entry, id: 1, info: '', link: '' },
    { ...entry, id: 2, info: '', link: '', secret: OTHER },
  ]);
  // Accounts that already exist are neither added nor refused.
  expect(await restoreBackup(own, password)).toEqual({ added: [], refused: [] });

  expect(await restoreBackup(own, 'wrong password')).toBeUndefined();
  expect(await restoreBackup(own.subarray(0, 16), password)).toBeUndefined();
  // Unlike a wrong number of digits, an unknown `source` makes the whole file unreadable.
  expect(await restoreBackup(encrypted([{ ...entry, name: 'x', source: 2 }]), password)).toBeUndefined();
  expect(await all()).toHaveLength(2);
});

test('syncClock() uses the offset from a time server, and keeps the last offset if no server replies', async () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const asked: string[] = [];
  host.clockOffset = async ({ server }) => {
    asked.push(server);
    // The first two requests fail and the third succeeds, so exactly three servers are asked.
    if (asked.length < 3) throw new HostError('reply-timeout');
    return -5000;
  };
  const done = syncClock(new AbortController().signal);
  await vi.runAllTimersAsync();
  await done;
  expect(asked).toHaveLength(3);
  expect(currentTime()).toBe(Date.now() - 5000);

  host.clockOffset = () => Promise.reject(new HostError('unreachable'));
  const left = new AbortController();
  const tried = syncClock(left.signal);
  await vi.advanceTimersByTimeAsync(1);
  expect(currentTime()).toBe(Date.now() - 5000);
  // Aborting must end the attempts without an error: `tried` still has to resolve.
  left.abort();
  await vi.runAllTimersAsync();
  await tried;
});

test("syncClock() stores nothing if the device's own key can't be read", async () => {
  const sync = async (offset: number) => {
    host.clockOffset = async () => offset;
    await syncClock(new AbortController().signal);
    return host.readSecret({ name: 'mfa_sync_time_key' });
  };
  // There is no key before the first account is added, so the offset isn't stored.
  expect(await sync(1)).toBeNull();
  await addFromForm('ann', SECRET);
  expect(await sync(2)).toBe('2');
  await loseKey();
  // The key is gone again, so 3 isn't stored and the earlier value stays.
  expect(await sync(3)).toBe('2');
});

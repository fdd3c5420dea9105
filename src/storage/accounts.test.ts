import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { int, record, text } from '#/base/record';
import { host, setHost } from '#/platform/host';
import { deskHost, newFolder } from '../../tests/desk';
import { currentAccount, knownAccounts, preferences, rememberedCredential, storedPurchaseList } from '.';
import { runTransaction, sql } from './database';

let folder: string;
async function restart(): Promise<void> {
  setHost(deskHost({}, folder));
  await preferences.open();
}
beforeEach(() => {
  folder = newFolder();
  return restart();
});

afterEach(() => vi.restoreAllMocks());

async function signIn(
  userId: string,
  typed?: Parameters<typeof knownAccounts.add>[0]['typed'],
): Promise<void> {
  await knownAccounts.add({
    userId,
    email: `${userId}@x`,
    appMsgToken: 'app',
    suid: 's',
    kfappid: 'k',
    typed,
  });
  await currentAccount.update(userId);
  await preferences.setBool('is_login', true);
}
const typed = { account: 'trader', passwordHash: 'digest', remember: true };

test('an account can be read after a restart, and a second sign-in updates it', async () => {
  await signIn('7', typed);
  await signIn('8');
  await knownAccounts.saveMessageToken('7', 'socket');
  await knownAccounts.saveCredentialId('7', 'device key');
  await knownAccounts.saveProtectionKey('7', 'finger');
  await knownAccounts.setFirstFingerOn('7');
  await restart();
  expect(await knownAccounts.getAllAccounts()).toMatchObject([
    { user_id: '7', account: 'trader', is_remember: '1', socket_msg_token: 'socket', is_login: 0 },
    { user_id: '8', account: '8', is_remember: '0', email: '8@x', is_login: 1 },
  ]);
  expect(await knownAccounts.getCurrentExtra()).toBe('{"suid":"s","kfappid":"k"}');

  // A sign-in by fingerprint. The user has typed nothing, so the data from the previous sign-in must stay.
  await signIn('7');
  expect(await knownAccounts.getLastAccount()).toMatchObject({
    account: 'trader',
    is_remember: '1',
    socket_msg_token: '',
    credential_id: 'device key',
    finger_finger_on: '1',
  });
  expect(await rememberedCredential('7')).toBe('digest');
  await signIn('7', { ...typed, remember: false });
  expect(await rememberedCredential('7')).toBe('');
  expect(await knownAccounts.getProtectionKey('7')).toBe('finger');
  expect([await currentAccount.uid(), (await knownAccounts.getAllAccounts()).length]).toEqual(['7', 2]);
});

test('a removed account disappears from the list until the user signs in to it again', async () => {
  await signIn('7', typed);
  const { id } = (await knownAccounts.getLastAccount())!;
  await knownAccounts.remove(id);
  await knownAccounts.saveMessageToken('7', 'late');
  expect([await knownAccounts.getLastAccount(), await knownAccounts.getAllAccounts()]).toEqual([
    undefined,
    [],
  ]);
  expect(await knownAccounts.getCurrentAccount()).toMatchObject({ user_id: '7' });
  expect(await rememberedCredential('7')).toBe('');
  await signIn('7', typed);
  expect(await knownAccounts.getLastAccount()).toMatchObject({ id, user_id: '7' });
});

test('removing an account deletes its data, but the data of the signed-in account only after the sign-out', async () => {
  const deleted: string[] = [];
  host.deleteKey = async ({ alias }) => ({ value: deleted.push(alias) ? '' : '' });
  for (const userId of ['7', '8']) {
    await signIn(userId, { ...typed, account: `trader${userId}` });
    await knownAccounts.saveMessageToken(userId, 'socket');
    await knownAccounts.saveCredentialId(userId, `key${userId}`);
    await knownAccounts.saveProtectionKey(userId, 'finger');
    await knownAccounts.setFirstFingerOn(userId);
  }
  for (const { id } of await knownAccounts.getAllAccounts()) await knownAccounts.remove(id);
  const kept = async () => {
    const [rows] = await runTransaction(sql`select * from login_user order by user_id`);
    const columns = (rows as object[]).map((row) => Object.values(row).join());
    return columns
      .map((row) => /socket|app,|suid|@x|key/.test(row))
      .concat((await Promise.all(['7', '8'].map(knownAccounts.getProtectionKey))).map(Boolean));
  };
  expect([await kept(), deleted]).toEqual([[false, true, false, true], ['key7']]);
  await preferences.remove('is_login');
  await knownAccounts.forgetRemoved();
  expect([await kept(), deleted]).toEqual([
    [false, false, false, false],
    ['key7', 'key8'],
  ]);
  expect((await knownAccounts.findAccount('7'))?.account).toBe('trader7');
  const file = readFileSync(join(folder, 'databases/korvan4.0.db'), 'latin1');
  expect(file, 'deleted data is also gone from the free space of the file').not.toMatch(/[78]@x|key[78]/);
});

const Listing = record({ id: int, ym: text, jg: text, dqsj: text, dpurl: text });
const listing = (id: number) => ({ id, ym: `d${id}.example`, jg: '5', dqsj: '2030', dpurl: 'shop' });
const listed = async () => (await storedPurchaseList.getList(Listing)).map((item) => item.id);

test('each user has a purchase list, which can be read after a restart', async () => {
  expect([await storedPurchaseList.add(listing(1)), await storedPurchaseList.getCount()]).toEqual([0, 0]);
  await signIn('7');
  expect(await storedPurchaseList.add(listing(1))).toBeGreaterThan(0);
  expect(await storedPurchaseList.add(listing(2))).toBeGreaterThan(0);
  expect(await storedPurchaseList.add(listing(1))).toBe(0);
  await signIn('8');
  await storedPurchaseList.add(listing(3));
  expect([await listed(), await storedPurchaseList.contains(1), await storedPurchaseList.delete(1)]).toEqual([
    [3],
    false,
    0,
  ]);

  await signIn('7');
  await restart();
  expect(await storedPurchaseList.getList(Listing)).toEqual([listing(2), listing(1)]);
  expect([
    await storedPurchaseList.contains(1),
    await storedPurchaseList.delete('1'),
    await storedPurchaseList.getCount(),
  ]).toEqual([true, 1, 1]);
  await preferences.setBool('is_login', false);
  expect([await listed(), await storedPurchaseList.getCount()]).toEqual([[], 0]);
});

test('if a listing has a new id, syncItemId() changes the id in the purchase list', async () => {
  await signIn('7');
  await storedPurchaseList.add({ ...listing(1), jj: 'kept' } as ReturnType<typeof listing>);
  await storedPurchaseList.add(listing(2));
  const renewed = { ...listing(9), id: '9', jg: '6' };
  expect(await storedPurchaseList.syncItemId('1', { ...renewed, id: '1' })).toBe(0);
  expect(await storedPurchaseList.syncItemId('1', { ...renewed, id: 'x' })).toBe(0);
  expect(await storedPurchaseList.syncItemId('5', renewed)).toBe(0);
  expect(await storedPurchaseList.syncItemId('1', renewed)).toBe(1);
  expect(await storedPurchaseList.getList(record({ id: int, ym: text, jg: text, jj: text }))).toMatchObject([
    { id: 2 },
    { id: 9, ym: 'd9.example', jg: '6', jj: 'kept' },
  ]);
  expect(await storedPurchaseList.syncItemId('2', renewed)).toBe(1);
  expect(await listed()).toEqual([9]);
});

test('the purchase list throws no error for a damaged row or a failing storage', async () => {
  await signIn('7');
  await storedPurchaseList.add(listing(1));
  await storedPurchaseList.add(listing(2));
  await runTransaction(sql`update tb_buy_list set data = '{"id":' where domain_id = 1`);
  expect(await listed()).toEqual([2]);

  vi.spyOn(console, 'error').mockReturnValue();
  host.sql = () => Promise.reject(new Error('disk full'));
  expect(
    await Promise.all([storedPurchaseList.add(listing(3)), storedPurchaseList.getCount(), listed()]),
  ).toEqual([-1, 0, []]);
});

test('migrateOldList() copies the purchase list of an older version to every account, but only once', async () => {
  await signIn('7');
  await storedPurchaseList.add(listing(1));
  await runTransaction(
    sql`create table tb_buy_list_legacy (id integer primary key, domain_id integer, domain_name text, data text, create_time integer, update_time integer)`,
    ...[1, 2, 2, null].map(
      (id) =>
        sql`insert into tb_buy_list_legacy (domain_id, domain_name, data) values (${id}, 'd', ${`{"id":${id}}`})`,
    ),
  );
  expect(await storedPurchaseList.migrateOldList([' ', ''])).toBe(0);
  expect(await storedPurchaseList.migrateOldList([' 7', '8', '7'])).toBe(3);
  expect(new Set(await listed())).toEqual(new Set([1, 2]));
  expect(await storedPurchaseList.migrateOldList(['9'])).toBe(0);
});

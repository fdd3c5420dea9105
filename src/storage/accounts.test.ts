import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { int, record, text } from '#/base/record';
import { host, setHost } from '#/platform/host';
import { deskHost, newFolder } from '../../tests/desk';
import { currentAccount, knownAccounts, preferences, rememberedCredential, storedPurchaseList } from '.';
import { queryRows, runTransaction, sql } from './database';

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

test('removing an account deletes its password, but keeps its biometric settings for the next sign-in', async () => {
  await signIn('7', typed);
  await knownAccounts.saveCredentialId('7', 'device key');
  await knownAccounts.saveProtectionKey('7', 'finger');
  const account = (await knownAccounts.getLastAccount())!;

  vi.spyOn(console, 'error').mockReturnValue();
  const writing = vi.spyOn(host, 'writeSecret').mockRejectedValue(new Error('locked'));
  expect(await knownAccounts.remove(account)).toBe(false);
  expect(await knownAccounts.getAllAccounts(), 'the password is still stored').toHaveLength(1);
  writing.mockRestore();

  expect(await knownAccounts.remove(account)).toBe(true);
  expect(await rememberedCredential('7')).toBe('');
  expect([await knownAccounts.getLastAccount(), await knownAccounts.getAllAccounts()]).toEqual([
    undefined,
    [],
  ]);
  expect(await knownAccounts.getCurrentAccount()).toMatchObject({ user_id: '7' });
  await signIn('7', typed);
  expect(await knownAccounts.getLastAccount()).toMatchObject({ id: account.id, credential_id: 'device key' });
  expect(await knownAccounts.getProtectionKey('7')).toBe('finger');
});

const Listing = record({ id: int, ym: text, jg: text, dqsj: text, dpurl: text });
const listing = (id: number) => ({ id, ym: `d${id}.example`, jg: '5', dqsj: '2030', dpurl: 'shop' });
const listed = async () => (await storedPurchaseList.getList(Listing)).map((item) => item.id);

test('each user has a purchase list, which can be read after a restart', async () => {
  expect([await storedPurchaseList.add(listing(1)), await listed()]).toEqual([0, []]);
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
    await listed(),
  ]).toEqual([true, 1, [2]]);
  await preferences.setBool('is_login', false);
  expect(await listed()).toEqual([]);
});

test('if a listing has a new id, syncItemId() updates its id, name, price, expiry date and shop in the purchase list', async () => {
  await signIn('7');
  await storedPurchaseList.add({ ...listing(1), jj: 'kept' } as ReturnType<typeof listing>);
  await storedPurchaseList.add(listing(2));
  const renewed = { id: '9', ym: 'd9.example', qian: '6', dqsj: '2031', dpurl: 'new', jj: 'other', uid: '5' };
  expect(await storedPurchaseList.syncItemId('1', { ...renewed, id: '1' })).toBe(0);
  expect(await storedPurchaseList.syncItemId('1', { ...renewed, id: 'x' })).toBe(0);
  expect(await storedPurchaseList.syncItemId('5', renewed)).toBe(0);
  expect(await storedPurchaseList.syncItemId('1', renewed)).toBe(1);
  const [data] = await queryRows(sql`select data from tb_buy_list where domain_id = 9`);
  expect(JSON.parse(text(data!.data))).toEqual({
    id: 9,
    ym: 'd9.example',
    jg: '6',
    dqsj: '2031',
    dpurl: 'new',
    jj: 'kept',
  });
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
  expect(await Promise.all([storedPurchaseList.add(listing(3)), listed()])).toEqual([-1, []]);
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

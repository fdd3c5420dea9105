import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { int, record, text } from '#/base/record';
import { host, useHost } from '#/platform/host';
import { deskHost, newFolder } from '../../tests/desk';
import { BuyListDao, KVStorage, LoginUidDao, LoginUserDao, rememberedCredential } from '.';
import { executeDb, sql } from './database';

let folder: string;
async function restart(): Promise<void> {
  useHost(deskHost({}, folder));
  await KVStorage.preInit();
}
beforeEach(() => {
  folder = newFolder();
  return restart();
});

afterEach(() => vi.restoreAllMocks());

async function signIn(
  userId: string,
  typed?: Parameters<typeof LoginUserDao.add>[0]['typed'],
): Promise<void> {
  await LoginUserDao.add({
    userId,
    email: `${userId}@x`,
    appMsgToken: 'app',
    suid: 's',
    kfappid: 'k',
    typed,
  });
  await LoginUidDao.update(userId);
  await KVStorage.setBool('is_login', true);
}
const typed = { account: 'trader', rePwd: 'digest', remember: true };

test('an account survives a restart, and a second sign-in renews it', async () => {
  await signIn('7', typed);
  await signIn('8');
  await LoginUserDao.saveSocketMsgToken('7', 'socket');
  await LoginUserDao.saveCredentialId('7', 'device key');
  await LoginUserDao.saveFingerProtectKey('7', 'finger');
  await LoginUserDao.setFirstFingerOn('7');
  await restart();
  expect(await LoginUserDao.queryAllNoDel()).toMatchObject([
    { user_id: '7', account: 'trader', is_remember: '1', socket_msg_token: 'socket', is_login: 0 },
    { user_id: '8', account: '8', is_remember: '0', email: '8@x', is_login: 1 },
  ]);
  expect(await LoginUserDao.getCurrentUserExtra()).toBe('{"suid":"s","kfappid":"k"}');

  // By fingerprint: nothing was typed, so what is remembered stays.
  await signIn('7');
  expect(await LoginUserDao.getLastLoginUser()).toMatchObject({
    account: 'trader',
    is_remember: '1',
    socket_msg_token: '',
    credential_id: 'device key',
    finger_finger_on: '1',
  });
  expect(await rememberedCredential('7')).toBe('digest');
  await signIn('7', { ...typed, remember: false });
  expect(await rememberedCredential('7')).toBe('');
  expect(await LoginUserDao.getFingerProtectKey('7')).toBe('finger');
  expect([await LoginUidDao.queryCount(), (await LoginUserDao.queryAllNoDel()).length]).toEqual([1, 2]);
});

test('a removed account is gone from the list with its credential until its user signs in again', async () => {
  await signIn('7', typed);
  const { id } = (await LoginUserDao.getLastLoginUser())!;
  await LoginUserDao.remove(id);
  await LoginUserDao.saveSocketMsgToken('7', 'late');
  expect([await LoginUserDao.getLastLoginUser(), await LoginUserDao.queryAllNoDel()]).toEqual([
    undefined,
    [],
  ]);
  expect(await LoginUserDao.getCurrentLoginUser()).toMatchObject({ user_id: '7' });
  expect(await rememberedCredential('7')).toBe('');
  await signIn('7', typed);
  expect(await LoginUserDao.getLastLoginUser()).toMatchObject({ id, user_id: '7' });
});

const Listing = record({ id: int, ym: text, jg: text, dqsj: text, dpurl: text });
const listing = (id: number) => ({ id, ym: `d${id}.example`, jg: '5', dqsj: '2030', dpurl: 'shop' });
const listed = async () => (await BuyListDao.getList(Listing)).map((item) => item.id);

test("each user's purchase list survives a restart", async () => {
  expect([await BuyListDao.add(listing(1)), await BuyListDao.getCount()]).toEqual([0, 0]);
  await signIn('7');
  expect(await BuyListDao.add(listing(1))).toBeGreaterThan(0);
  expect(await BuyListDao.add(listing(2))).toBeGreaterThan(0);
  expect(await BuyListDao.add(listing(1))).toBe(0);
  await signIn('8');
  await BuyListDao.add(listing(3));
  expect([await listed(), await BuyListDao.contains(1), await BuyListDao.delete(1)]).toEqual([[3], false, 0]);

  await signIn('7');
  await restart();
  expect(await BuyListDao.getList(Listing)).toEqual([listing(2), listing(1)]);
  expect([await BuyListDao.contains(1), await BuyListDao.delete('1'), await BuyListDao.getCount()]).toEqual([
    true,
    1,
    1,
  ]);
  await KVStorage.setBool('is_login', false);
  expect([await listed(), await BuyListDao.getCount()]).toEqual([[], 0]);
});

test('a listing keeps its place under its new id', async () => {
  await signIn('7');
  await BuyListDao.add({ ...listing(1), jj: 'kept' } as ReturnType<typeof listing>);
  await BuyListDao.add(listing(2));
  const renewed = { ...listing(9), id: '9', jg: '6' };
  expect(await BuyListDao.syncItemId('1', { ...renewed, id: '1' })).toBe(0);
  expect(await BuyListDao.syncItemId('1', { ...renewed, id: 'x' })).toBe(0);
  expect(await BuyListDao.syncItemId('5', renewed)).toBe(0);
  expect(await BuyListDao.syncItemId('1', renewed)).toBe(1);
  expect(await BuyListDao.getList(record({ id: int, ym: text, jg: text, jj: text }))).toMatchObject([
    { id: 2 },
    { id: 9, ym: 'd9.example', jg: '6', jj: 'kept' },
  ]);
  expect(await BuyListDao.syncItemId('2', renewed)).toBe(1);
  expect(await listed()).toEqual([9]);
});

test('damage costs the purchase list one row, or the list, never the caller', async () => {
  await signIn('7');
  await BuyListDao.add(listing(1));
  await BuyListDao.add(listing(2));
  await executeDb(sql`update tb_buy_list set data = '{"id":' where domain_id = 1`);
  expect(await listed()).toEqual([2]);

  vi.spyOn(console, 'error').mockReturnValue();
  host.sql = () => Promise.reject(new Error('disk full'));
  expect(await Promise.all([BuyListDao.add(listing(3)), BuyListDao.getCount(), listed()])).toEqual([
    -1,
    0,
    [],
  ]);
});

test("the list of the time before accounts becomes everyone's, once", async () => {
  await signIn('7');
  await BuyListDao.add(listing(1));
  await executeDb(
    sql`create table tb_buy_list_legacy (id integer primary key, domain_id integer, domain_name text, data text, create_time integer, update_time integer)`,
    ...[1, 2, 2, null].map(
      (id) =>
        sql`insert into tb_buy_list_legacy (domain_id, domain_name, data) values (${id}, 'd', ${`{"id":${id}}`})`,
    ),
  );
  expect(await BuyListDao.migrateLegacyBuyList([' ', ''])).toBe(0);
  expect(await BuyListDao.migrateLegacyBuyList([' 7', '8', '7'])).toBe(3);
  expect(new Set(await listed())).toEqual(new Set([1, 2]));
  expect(await BuyListDao.migrateLegacyBuyList(['9'])).toBe(0);
});

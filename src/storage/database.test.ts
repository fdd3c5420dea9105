/*
 * Checks that data from older app versions survives the move to the current database and secret
 * store. The tests first write an old schema directly through the host, then call the normal
 * storage functions, whose first query opens and upgrades the database. A restart is a new host on
 * the same folder: the opened state is kept per host, so the upgrade and the move of secrets are
 * attempted again.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { type Host, setHost, type SqlStatement } from '#/platform/host';
import { deskHost, newFolder } from '../../tests/desk';
import { runTransaction, sql } from './database';
import * as LoginUserDao from './known_accounts';
import { migrateOldAccounts } from './migrate_old_accounts';
import { rememberedCredential } from './secrets';

/**
 * Must be the name that database.ts uses, or the prepared tables would never be upgraded.
 */
const FILE = 'korvan4.0.db';

/** Starts the app. Pass the `folder` of an earlier start to restart the app on the same device. */
function start(folder = newFolder()): { host: Host; folder: string } {
  const host = deskHost({}, folder);
  setHost(host);
  return { host, folder };
}

/**
 * Bypasses runTransaction, so preparing or inspecting a file doesn't start the upgrade.
 */
const run = (host: Host, file: string, ...statements: readonly string[]) =>
  host.sql({ file, statements: statements.map((text): SqlStatement => ({ sql: text })) });

/**
 * `more` adds columns at the end. Only version 6 already has `credential_id`, so the upgrade must
 * add it for the others.
 */
const USERS = (more = '') =>
  `create table login_user (id integer primary key autoincrement, account text, password text, user_id text, is_login integer default 0, is_remember text, email text, phone text, update_time text, app_msg_token text, socket_msg_token text, is_del integer default 0, finger_protect_key text, finger_login_key text, finger_finger_on text, extra text${more})`;
const UID = 'create table login_uid (id integer primary key autoincrement, uid text)';
const OWNED =
  "create table tb_buy_list (id integer primary key autoincrement, uid text not null default '', domain_id integer not null, domain_name text not null, data text not null, create_time integer, update_time integer, unique(uid, domain_id))";
const ROWS = [
  "insert into login_user (account, user_id, is_remember, update_time) values ('trader', '7', '1', '100')",
  "insert into login_uid (uid) values ('7')",
];
/**
 * Sets no `uid`, so in a table that has this column the item gets the default, an empty text.
 */
const item = (table: string, id: number) =>
  `insert into ${table} (domain_id, domain_name, data) values (${id}, 'd${id}.example', '{"id":${id}}')`;
/**
 * Here a domain is unique in the whole table, not per user. The upgrade relies on this to skip
 * duplicates when it merges two such lists.
 */
const ownerless = (table: string, ...ids: readonly number[]) => [
  `create table ${table} (id integer primary key autoincrement, domain_id integer not null, domain_name text not null, data text not null, create_time integer, update_time integer, unique(domain_id))`,
  ...ids.map((id) => item(table, id)),
];

/**
 * Version 5 has both lists without user ids: 1 and 2 in the current table, 2 and 3 in the legacy
 * one. The upgrade inserts 1, ignores the second 2 and drops the current table, which leaves 1, 2,
 * 3 in the legacy table and a new empty list.
 */
const OLDER = {
  1: [USERS(), UID, ...ROWS],
  2: [USERS(), UID, ...ROWS, ...ownerless('tb_buy_list', 1)],
  3: [USERS(), UID, ...ROWS, OWNED, ...ownerless('tb_buy_list_legacy', 1)],
  4: [USERS(), UID, ...ROWS, OWNED, item('tb_buy_list', 1)],
  5: [USERS(), UID, ...ROWS, ...ownerless('tb_buy_list', 1, 2), ...ownerless('tb_buy_list_legacy', 2, 3)],
  6: [USERS(', credential_id text'), UID, ...ROWS, OWNED, item('tb_buy_list', 1)],
};
/**
 * For each old version, the ids in the purchase list after the upgrade. The first list contains the items without a
 * user id, and the second list contains the items with a user id.
 */
const ITEMS = { 1: [[], []], 2: [[1], []], 3: [[1], []], 4: [[], [1]], 5: [[1, 2, 3], []], 6: [[], [1]] };

const contents = async (host: Host) => {
  // Not every upgrade leaves a legacy table, and selecting from a missing one would fail.
  const [tables] = await run(host, FILE, "select name from sqlite_master where name = 'tb_buy_list_legacy'");
  const ids = async (table: string) =>
    (await run(host, FILE, `select domain_id from ${table} order by domain_id`))[0]!.map(
      (row) => row.domain_id,
    );
  return [tables!.length ? await ids('tb_buy_list_legacy') : [], await ids('tb_buy_list')];
};

test.each([1, 2, 3, 4, 5, 6] as const)(
  'an upgrade from version %i keeps every row, even if it is interrupted at any step',
  async (version) => {
    for (let broken = 0; ; broken++) {
      const { host, folder } = start();
      await run(host, FILE, ...OLDER[version], `pragma user_version = ${version}`);

      const work = host.sql.bind(host);
      let steps = 0;
      host.sql = ({ file, statements }) => {
        // Only the transaction that sets the version is interrupted. Reading the version has no
        // "=" and passes unchanged.
        const isUpgrade = statements.some((step) => step.sql.startsWith('pragma user_version ='));
        if (!isUpgrade) return work({ file, statements });
        steps = statements.length;
        // The failing statement is inserted, not swapped in, so everything before it has really
        // run and must be rolled back.
        return work({ file, statements: statements.toSpliced(broken, 0, { sql: 'the power fails' }) });
      };
      await expect(LoginUserDao.getCurrentAccount()).rejects.toThrow();

      // The new host has the normal `sql` method again, so this start must complete the upgrade
      // from the untouched old data.
      const again = start(folder);
      expect(await LoginUserDao.getCurrentAccount()).toMatchObject({
        account: 'trader',
        credential_id: '',
      });
      // One changed row shows that the new column can be written. A failed update would give 0.
      expect(await LoginUserDao.saveCredentialId('7', 'key')).toBe(1);
      expect(await contents(again.host)).toEqual(ITEMS[version]);
      expect((await runTransaction(sql`pragma user_version`))[0]).toEqual([{ user_version: 7 }]);
      // Compared at the end of the round, so the failure after the last statement is checked in
      // full as well.
      if (broken === steps) break;
    }
  },
);

test('secrets of an older version are deleted from the database only after they were copied to the secret store', async () => {
  const { host, folder } = start();
  await run(
    host,
    FILE,
    USERS(),
    `insert into login_user (account, user_id, password, finger_protect_key, is_del)
     values ('a', '2', 'digest of 2', 'finger 2', 0), ('removed', '3', 'digest of 3', 'finger 3', 1)`,
  );
  // Opening the database comes before the query, so the result shows the passwords that are left
  // after the attempt to move them.
  const passwords = () => runTransaction(sql`select user_id from login_user where password <> ''`);

  vi.spyOn(console, 'error').mockReturnValueOnce();
  // If the secret store refuses, opening still succeeds and both passwords stay in the database
  // for the next start.
  host.writeSecret = () => Promise.reject(new Error('locked'));
  expect((await passwords())[0]).toHaveLength(2);

  start(folder);
  expect((await passwords())[0]).toEqual([]);
  // The password of the removed account is dropped instead of moved, but its protection key is
  // kept.
  expect(await Promise.all(['2', '3'].map(rememberedCredential))).toEqual(['digest of 2', '']);
  expect(await Promise.all(['2', '3'].map(LoginUserDao.getProtectionKey))).toEqual(['finger 2', 'finger 3']);
  // latin1 turns each byte into one character, so the binary file can be searched as text.
  const file = readFileSync(join(folder, 'databases', FILE), 'latin1');
  expect(file, 'the secrets are also gone from the free space of the file').not.toMatch(/digest|finger \d/);
});

test('migrateOldAccounts() copies the accounts of an older app version once, and skips damaged accounts', async () => {
  const { host, folder } = start();
  expect(await migrateOldAccounts('token')).toBe(false);
  const signIn = { email: '', appMsgToken: 'newer', suid: '', kfappid: '' };
  // This account also exists in the old database with an older password. The copy must not
  // overwrite it.
  await LoginUserDao.add({
    ...signIn,
    userId: '1',
    typed: { account: 'one', passwordHash: 'newer', remember: true },
  });

  const old = (values: string) =>
    `insert into tb_login_user (user_id, account, password, update_time, is_del) values (${values})`;
  // Account 2 occurs twice with different times. The rows with a binary or empty user id and the
  // removed account must be skipped. Account 3 has a usable id, so it is kept although its name is
  // null and its password is binary.
  const rows = [
    USERS().replace('login_user', 'tb_login_user'),
    old("'1', 'one', 'older', '5', 0"),
    old("'2', 'two', 'old digest', '5', 0"),
    old("'2', 'two', 'oldest digest', '4', 0"),
    old("x'00ff', 'damaged', 'x', '5', 0"),
    old("'3', null, x'00', null, null"),
    old("'4', 'removed', 'x', '5', 1"),
    old("'', 'nobody', 'x', '5', 0"),
  ];
  await run(host, 'korvan.db', ...rows);

  // Deleting the old database fails at the first attempt. If the user changes something before the second attempt, this
  // change must be kept.
  host.deleteDatabase = () => Promise.reject(new Error('busy'));
  // The copy is already complete when the deletion fails, so account 2 can be found and removed
  // below.
  await expect(migrateOldAccounts('token')).rejects.toThrow('busy');
  start(folder);
  const [, two] = await LoginUserDao.getAllAccounts();
  await LoginUserDao.remove(two!);
  expect(await migrateOldAccounts('token')).toBe(true);

  // Account 2 doesn't come back, although the second attempt could still read it in the old
  // database. Account 1 keeps its own token, and account 3 gets the one that was passed in.
  expect(
    (await LoginUserDao.getAllAccounts()).map((user) => [user.user_id, user.account, user.app_msg_token]),
  ).toEqual([
    ['1', 'one', 'newer'],
    ['3', '', 'token'],
  ]);
  expect(await Promise.all(['1', '2', '3'].map(rememberedCredential))).toEqual(['newer', '', '']);
  // The old database is gone now, so there is nothing left to copy.
  expect(await migrateOldAccounts('token')).toBe(false);
});

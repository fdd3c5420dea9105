import { text } from '#/base/record';
import { host } from '#/platform/host';
import { queryRows, runTransaction, sql } from './database';
import { migrateSecrets } from './secrets';

const FILE = 'korvan.db';
const COPIED =
  'account user_id is_remember email phone finger_finger_on credential_id extra update_time'.split(' ');

/**
 * Copies the accounts from the database of an older app version, then deletes that database. An account that this
 * version already knows is newer and isn't changed. Resolves to false if there is no old database, or if it contains no
 * accounts.
 */
export async function migrateOldAccounts(appMsgToken: string): Promise<boolean> {
  if (!(await host.hasDatabase({ file: FILE }))) return false;
  const [rows = []] = await host.sql({
    file: FILE,
    statements: [sql`select * from tb_login_user where user_id <> '' order by update_time desc`],
  });
  if (rows.length === 0) return false;

  const known = new Set((await queryRows(sql`select user_id from login_user`)).map((row) => row.user_id));
  const taken = rows.filter(({ user_id: id = null, is_del: removed }) => {
    const wanted = !removed && !known.has(id) && /^\d+$/.test(String(id));
    known.add(id);
    return wanted;
  });
  await migrateSecrets(taken);
  await runTransaction(
    ...taken.map((row) => ({
      sql: `insert into login_user (app_msg_token, ${COPIED.join(', ')}) values (?${', ?'.repeat(COPIED.length)})`,
      values: [appMsgToken, ...COPIED.map((column) => text(row[column]))],
    })),
  );
  await host.deleteDatabase({ file: FILE });
  return true;
}

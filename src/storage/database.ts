import { log } from '#/base/log';
import { type Host, host, type SqlRow, type SqlStatement, type SqlValue } from '#/platform/host';
import { migrateSecrets } from './secrets';
import { withFallback } from './with_fallback';

const FILE = 'korvan4.0.db';
const VERSION = 7;

const LOGIN_USER =
  'create table if not exists login_user (id integer primary key autoincrement, account text, password text, user_id text, is_login integer default 0, is_remember text, email text, phone text, update_time text, app_msg_token text, socket_msg_token text, is_del integer default 0, finger_protect_key text, finger_login_key text, finger_finger_on text, credential_id text, extra text)';
const LOGIN_UID = 'create table if not exists login_uid (id integer primary key autoincrement, uid text)';
const BUY_LIST =
  "create table if not exists tb_buy_list (id integer primary key autoincrement, uid text not null default '', domain_id integer not null, domain_name text not null, data text not null, create_time integer, update_time integer, unique(uid, domain_id))";

/** The columns of `tb_buy_list` that describe an item: all except `id` and `uid`. */
export const ITEM_COLUMNS = 'domain_id, domain_name, data, create_time, update_time';

/** Creates an SQL statement. The values are passed separately and never become part of the SQL text. */
export const sql = (parts: TemplateStringsArray, ...values: readonly SqlValue[]): SqlStatement => ({
  sql: parts.join('?'),
  values,
});

/**
 * `secure_delete` overwrites deleted data with zeros. Otherwise secrets could still be read in the file after they have
 * moved to the secret store.
 */
const run = async (own: Host, statements: readonly SqlStatement[]) =>
  (await own.sql({ file: FILE, statements: [sql`pragma secure_delete(1)`, ...statements] })).slice(1);

/** Runs the statements in one transaction. Resolves to the rows of each statement. */
export async function runTransaction(
  ...statements: readonly SqlStatement[]
): Promise<readonly (readonly SqlRow[])[]> {
  await database();
  return run(host, statements);
}

/** Runs one statement and resolves to its rows. */
export const queryRows = async (statement: SqlStatement): Promise<readonly SqlRow[]> =>
  (await runTransaction(statement))[0]!;

/** Runs a change and resolves to the number of changed rows. Resolves to 0 if the change can't be stored. */
export const runUpdate = (statement: SqlStatement): Promise<number> =>
  withFallback('更新数据库失败', 0, async () => {
    const [, [count]] = (await runTransaction(statement, sql`select changes() as rows`)) as [
      unknown,
      [SqlRow],
    ];
    return Number(count.rows);
  });

const opened = new WeakMap<Host, Promise<void>>();

/** Opens the database when this is called for the first time. If this fails, the next call tries again. */
function database(): Promise<void> {
  const own = host;
  const opening =
    opened.get(own) ??
    open(own).catch((error: unknown) => {
      opened.delete(own);
      throw error;
    });
  opened.set(own, opening);
  return opening;
}

async function open(own: Host): Promise<void> {
  const [version, users, buyList, oldBuyList] = (await run(own, [
    sql`pragma user_version`,
    sql`pragma table_info(login_user)`,
    sql`pragma table_info(tb_buy_list)`,
    sql`pragma table_info(tb_buy_list_legacy)`,
  ])) as [SqlRow[], SqlRow[], SqlRow[], SqlRow[]];
  if (Number(version[0]?.user_version) < VERSION)
    await run(
      own,
      migrations(users, buyList, oldBuyList).map((text) => ({ sql: text })),
    );

  // The passwords of removed accounts (`is_del`) are deleted, not moved.
  const [secrets = []] = await run(own, [
    sql`select user_id, case when is_del = 1 then '' else password end as password, finger_protect_key, finger_login_key
        from login_user where password <> '' or finger_protect_key <> '' or finger_login_key <> '' order by update_time desc`,
  ]);
  if (secrets.length === 0) return;
  try {
    await migrateSecrets(secrets);
    await run(own, [
      sql`update login_user set password = '', finger_protect_key = '', finger_login_key = ''`,
    ]);
  } catch (error) {
    // The secrets stay in the database. The next start tries again to move them to the secret store.
    log(`移动账号密钥失败: ${String(error)}`, 'error');
  }
}

/** Returns the statements that upgrade any older schema to the current one. They must run in one transaction. */
function migrations(
  users: readonly SqlRow[],
  buyList: readonly SqlRow[],
  oldBuyList: readonly SqlRow[],
): string[] {
  const has = (columns: readonly SqlRow[], name: string) => columns.some((column) => column.name === name);
  const steps = [LOGIN_USER, LOGIN_UID];
  if (users.length > 0 && !has(users, 'credential_id'))
    steps.push('alter table login_user add column credential_id text');
  // Older versions had only one purchase list for all accounts. Its rows stay in a separate table until
  // `migrateOldList` copies them to the accounts.
  if (buyList.length > 0 && !has(buyList, 'uid')) {
    if (oldBuyList.length === 0) steps.push('alter table tb_buy_list rename to tb_buy_list_legacy');
    else
      steps.push(
        `insert or ignore into tb_buy_list_legacy (${ITEM_COLUMNS}) select ${ITEM_COLUMNS} from tb_buy_list`,
        'drop table tb_buy_list',
      );
  }
  return [...steps, BUY_LIST, `pragma user_version = ${VERSION}`];
}

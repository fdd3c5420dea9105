import { type JsonObject, type Schema, text } from '#/base/record';
import type { SqlRow } from '#/platform/host';
import { ITEM_COLUMNS, queryRows, runTransaction, runUpdate, sql } from './database';
import { getCurrentAccount } from './known_accounts';
import { preferences } from './preferences';
import { withFallback } from './with_fallback';

// The purchase list of each user: fixed-price listings that the user has saved for later. These functions never throw,
// because a purchase also works without the list.

/**
 * Resolves to the id of the new row. Resolves to 0 if the listing is already in the list, or if no user is signed in.
 * Resolves to -1 if the listing can't be stored.
 */
export const add = (item: { readonly id: number; readonly ym: string }): Promise<number> =>
  inList(
    '添加购物清单失败',
    0,
    async (uid) => {
      const [, [added]] = (await runTransaction(
        sql`insert into tb_buy_list (uid, domain_id, domain_name, data, create_time, update_time)
          select ${uid}, ${item.id}, ${item.ym}, ${JSON.stringify(item)}, ${Date.now()}, ${Date.now()}
          where not exists (select 1 from tb_buy_list where uid = ${uid} and domain_id = ${item.id})`,
        sql`select case changes() when 0 then 0 else last_insert_rowid() end as id`,
      )) as [unknown, [SqlRow]];
      return Number(added.id);
    },
    -1,
  );

/** Resolves to the number of deleted rows. `uid` is the user whose list is changed, by default the signed-in user. */
const deleteItem = (domainId: number | string, uid?: string): Promise<number> =>
  withFallback('删除购物清单项失败', 0, async () =>
    runUpdate(
      sql`delete from tb_buy_list where uid = ${uid ?? (await ownUid())} and domain_id = ${domainId}`,
    ),
  );
export { deleteItem as delete };

/** Returns the items of the purchase list, the newest first. Leaves out items that can't be read. */
export const getList = <Item>(item: Schema<Item>): Promise<readonly Item[]> =>
  inList('获取购物清单列表失败', [], async (uid) =>
    (
      await queryRows(sql`select data from tb_buy_list where uid = ${uid} order by create_time desc, id desc`)
    ).flatMap((row) => item(row.data) ?? []),
  );

export const contains = (domainId: number): Promise<boolean> =>
  inList('检查购物清单是否包含域名失败', false, async (uid) => {
    const found = await queryRows(
      sql`select id from tb_buy_list where uid = ${uid} and domain_id = ${domainId}`,
    );
    return found.length > 0;
  });

/** Updates a stored listing after the server has given it a new id. Resolves to the number of changed rows. */
export const syncItemId = (
  storedId: string,
  { id: newId, ym, qian, dqsj, dpurl }: Readonly<Record<'id' | 'ym' | 'qian' | 'dqsj' | 'dpurl', string>>,
): Promise<number> =>
  inList('同步购物清单ID失败', 0, async (uid) => {
    if (!storedId || storedId === newId || !/^\d+$/.test(newId)) return 0;
    const rows = await queryRows(
      sql`select id, domain_id, data from tb_buy_list where uid = ${uid} and domain_id in (${storedId}, ${newId})`,
    );
    const stored = rows.find((row) => String(row.domain_id) === storedId);
    if (!stored) return 0;
    if (rows.length > 1) return runUpdate(sql`delete from tb_buy_list where id = ${stored.id!}`);
    const id = Number(newId);
    const before = JSON.parse(text(stored.data) || '{}') as JsonObject;
    const data = { ...before, id, ym, jg: qian, dqsj, dpurl };
    return runUpdate(
      sql`update tb_buy_list set domain_id = ${id}, domain_name = ${ym}, data = ${JSON.stringify(data)},
            update_time = ${Date.now()} where id = ${stored.id!}`,
    );
  });

/**
 * Copies the purchase list of older versions, which had no user ids, to each of these users. Then deletes the old list.
 * Resolves to the number of copied rows.
 */
export const migrateOldList = (userIds: readonly string[]): Promise<number> =>
  withFallback('同步旧版购物清单失败', 0, async () => {
    const uids = [...new Set(userIds.map((uid) => uid.trim()))].filter(Boolean);
    const found = await queryRows(
      sql`select name from sqlite_master where type = 'table' and name = 'tb_buy_list_legacy'`,
    );
    if (uids.length === 0 || found.length === 0) return 0;
    const copies = uids.flatMap((uid) => [
      {
        sql: `insert or ignore into tb_buy_list (uid, ${ITEM_COLUMNS}) select ?, ${ITEM_COLUMNS} from tb_buy_list_legacy order by id`,
        values: [uid],
      },
      sql`select changes() as rows`,
    ]);
    const counts = await runTransaction(...copies, sql`drop table tb_buy_list_legacy`);
    return counts.reduce((sum, [row]) => sum + Number(row?.rows ?? 0), 0);
  });

/** The id of the signed-in user, whose purchase list is in use. Empty if no user is signed in. */
export const currentUid = (): Promise<string> => withFallback('获取当前用户失败', '', ownUid);

const ownUid = async (): Promise<string> =>
  (preferences.getBool('is_login') && (await getCurrentAccount())?.user_id.trim()) || '';

/**
 * Calls `work` with the id of the signed-in user. Resolves to `none` if no user is signed in, and to `otherwise` if
 * `work` fails.
 */
const inList = <Result>(
  failed: string,
  none: Result,
  work: (uid: string) => Promise<Result>,
  otherwise = none,
): Promise<Result> =>
  withFallback(failed, otherwise, async () => {
    const uid = await ownUid();
    return uid ? work(uid) : none;
  });

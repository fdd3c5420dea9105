import { text } from '#/base/record';
import { executeDb, rowsOf, sql } from './database';

// The user id of the account that is signed in, or was last.

let known: Promise<string> | undefined;

/** An empty text while there is none. */
export const uid = (): Promise<string> =>
  (known ??= rowsOf(sql`select uid from login_uid order by id limit 1`).then(
    ([row]) => text(row?.uid),
    () => {
      known = undefined;
      return '';
    },
  ));

export async function update(userId: string): Promise<void> {
  known = Promise.resolve(userId);
  await executeDb(
    sql`update login_uid set uid = ${userId}`,
    sql`insert into login_uid (uid) select ${userId} where not exists (select 1 from login_uid)`,
  );
}

import { executeDb, rowsOf, sql } from './database';

// The user id of the account that is signed in, or was last.

/** How many are stored: none or one. */
export const queryCount = async (): Promise<number> => (await rowsOf(sql`select uid from login_uid`)).length;

export async function update(uid: string): Promise<void> {
  await executeDb(
    sql`update login_uid set uid = ${uid}`,
    sql`insert into login_uid (uid) select ${uid} where not exists (select 1 from login_uid)`,
  );
}

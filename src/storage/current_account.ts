import { text } from '#/base/record';
import { type Host, host } from '#/platform/host';
import { queryRows, runTransaction, sql } from './database';

// The user id of the account that is signed in, or was signed in last. It is also kept in memory, because the device may
// not be able to store it.

const known = new WeakMap<Host, Promise<string>>();

/** Resolves to an empty text if no account has ever signed in. */
export function uid(): Promise<string> {
  const own = known.get(host) ?? read();
  known.set(host, own);
  return own;
}

const read = (): Promise<string> =>
  queryRows(sql`select uid from login_uid order by id limit 1`).then(
    ([row]) => text(row?.uid),
    () => {
      known.delete(host);
      return '';
    },
  );

export async function update(userId: string): Promise<void> {
  known.set(host, Promise.resolve(userId));
  await runTransaction(
    sql`update login_uid set uid = ${userId}`,
    sql`insert into login_uid (uid) select ${userId} where not exists (select 1 from login_uid)`,
  );
}

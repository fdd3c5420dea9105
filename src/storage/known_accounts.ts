import { type Infer, int, record, text } from '#/base/record';
import { type Host, host, type SqlRow } from '#/platform/host';
import { uid as currentUid } from './current_account';
import { queryRows, runTransaction, runUpdate, sql } from './database';
import { readSecretOf, saveSecretOf } from './secrets';

/** An account that has signed in on this device. Its credentials are stored separately, in `secrets.ts`. */
export const KnownAccount = record({
  id: int,
  account: text,
  user_id: text,
  /** "1" if the user asked to be remembered. */
  is_remember: text,
  email: text,
  phone: text,
  /** "1" if a fingerprint can confirm actions that the account protection blocks. */
  finger_finger_on: text,
  /** The id of the biometric sign-in. Its key on the device has the same name. */
  credential_id: text,
  /** Needed to get `socket_msg_token` from the message server. */
  app_msg_token: text,
  socket_msg_token: text,
  /** JSON with `suid` and `kfappid`, the ids for the chat with the customer service. */
  extra: text,
  /** 1 if this is the current account. Only set by `getAllAccounts`. */
  is_login: int,
});
export type KnownAccount = Infer<typeof KnownAccount>;

/** The data of a sign-in that is stored on the device. */
export interface KnownSignIn {
  readonly userId: string;
  readonly email: string;
  readonly appMsgToken: string;
  readonly suid: string;
  readonly kfappid: string;
  /**
   * The data that the user has typed. Undefined if they have typed nothing, for example for a sign-in by fingerprint.
   * The data from the previous sign-in then stays unchanged.
   */
  readonly typed?: {
    readonly account: string;
    /** The result of the first step of hashing the password. Not stored if `remember` is false. */
    readonly passwordHash: string;
    readonly remember: boolean;
  };
}

/**
 * Stores a sign-in. If the account is already known, it keeps its biometric settings. If the user had removed the
 * account, it is listed again.
 * Resolves to false if the password couldn't be stored, or couldn't be deleted for a user who doesn't want to be
 * remembered.
 */
export async function add({ userId, email, appMsgToken, typed, ...ids }: KnownSignIn): Promise<boolean> {
  if (!userId) throw new Error('A sign-in without a user id');
  inMemoryAccounts.delete(host);
  const isKept = !typed || (await saveSecretOf(userId, 'password', typed.remember ? typed.passwordHash : ''));
  const account = typed && (typed.account || userId);
  const remember = typed && (typed.remember && isKept ? '1' : '0');
  const extra = extraOf(ids);
  await runTransaction(
    sql`insert into login_user (account, password, user_id, is_remember, phone)
        select ${userId}, '', ${userId}, '0', '' where not exists (select 1 from login_user where user_id = ${userId})`,
    sql`update login_user set account = coalesce(${account ?? null}, account), is_remember = coalesce(${remember ?? null}, is_remember),
          email = ${email}, app_msg_token = ${appMsgToken}, socket_msg_token = '', extra = ${extra}, is_del = 0, update_time = ${now()}
        where id = (select id from login_user where user_id = ${userId} order by update_time desc limit 1)`,
  );
  return isKept;
}

const extraOf = ({ suid, kfappid }: Pick<KnownSignIn, 'suid' | 'kfappid'>): string =>
  JSON.stringify({ suid, kfappid });

/** The signed-in account, if the device couldn't store it. It is lost when the app ends. */
const inMemoryAccounts = new WeakMap<Host, KnownAccount>();

/** Makes this the current account without storing it, until the app ends or another account signs in. */
export function keepInMemory({ userId, email, appMsgToken, typed, ...ids }: KnownSignIn): void {
  const account = typed?.account || userId;
  const row = { account, user_id: userId, is_remember: '0', email, app_msg_token: appMsgToken };
  inMemoryAccounts.set(host, KnownAccount.parse({ ...row, extra: extraOf(ids) }));
}

/** Returns the newest row of this user id, even if the user has removed the account. */
export const findAccount = async (userId: string): Promise<KnownAccount | undefined> =>
  first(
    await queryRows(
      sql`select * from login_user where user_id = ${userId} and user_id <> '' order by update_time desc limit 1`,
    ),
  );

/** Returns the account that is signed in, or was signed in last. */
export const getCurrentAccount = async (): Promise<KnownAccount | undefined> =>
  inMemoryAccounts.get(host) ?? findAccount(await currentUid());

/** Like `getCurrentAccount`, but undefined if the user has removed the account. */
export const getLastAccount = async (): Promise<KnownAccount | undefined> =>
  inMemoryAccounts.get(host) ??
  first(
    await queryRows(sql`select * from login_user where user_id = ${await currentUid()} and user_id <> '' and is_del = 0
                     order by update_time desc limit 1`),
  );

/** Returns all accounts that the user hasn't removed. `is_login` is 1 for the current one. */
export async function getAllAccounts(): Promise<readonly KnownAccount[]> {
  const uid = inMemoryAccounts.get(host)?.user_id ?? (await currentUid());
  const rows = await queryRows(sql`select * from login_user where is_del = 0 and user_id <> '' order by id`);
  return rows.map((row) => KnownAccount.parse({ ...row, is_login: row.user_id === uid ? 1 : 0 }));
}

/** Deletes the stored credential of the account. The account stays in the list. */
export const forgetPassword = (userId: string): Promise<boolean> => saveSecretOf(userId, 'password', '');

/**
 * Removes the account from the list and deletes its credential. The account keeps its biometric settings, so they work
 * again after the next sign-in. Resolves to false if this fails.
 */
export const remove = async ({ id, user_id }: Pick<KnownAccount, 'id' | 'user_id'>): Promise<boolean> =>
  (await forgetPassword(user_id)) &&
  (await runUpdate(sql`update login_user set is_del = 1 where id = ${id}`)) > 0;

export const saveCredentialId = (userId: string, credentialId: string): Promise<number> =>
  runUpdate(sql`update login_user set credential_id = ${credentialId} where user_id = ${userId}`);

export const clearCredentialId = (userId: string): Promise<number> => saveCredentialId(userId, '');

export const saveMessageToken = (userId: string, token: string): Promise<number> =>
  runUpdate(sql`update login_user set socket_msg_token = ${token} where user_id = ${userId}`);

/** The key with which a fingerprint can confirm protected actions. */
export const saveProtectionKey = (userId: string, key: string): Promise<boolean> =>
  saveSecretOf(userId, 'finger_protect_key', key);
export const getProtectionKey = (userId: string): Promise<string> =>
  readSecretOf(userId, 'finger_protect_key');

export const setFirstFingerOn = (userId: string): Promise<number> =>
  runUpdate(sql`update login_user set finger_finger_on = '1' where user_id = ${userId}`);

export const getCurrentExtra = async (): Promise<string> => (await getCurrentAccount())?.extra ?? '';

const first = ([row]: readonly SqlRow[]) => row && KnownAccount.parse(row);
const now = () => String(Date.now());

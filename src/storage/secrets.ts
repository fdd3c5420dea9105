import { text } from '#/base/record';
import { host, type SqlRow } from '#/platform/host';
import { withFallback } from './with_fallback';

// What signs an account in again, and its biometric keys, lie behind the device's own lock and never in the database.

/** By the columns of `login_user` that once held them. */
const KINDS = ['password', 'finger_protect_key', 'finger_login_key'] as const;
type Kind = (typeof KINDS)[number];

const read = async (userId: string, kind: Kind): Promise<string> =>
  (await host.readSecret({ name: `${kind}_${userId}` })) ?? '';

const write = (userId: string, kind: Kind, value: string): Promise<void> =>
  host.writeSecret({ name: `${kind}_${userId}`, value: value || null });

/** Empty when there is none, or none that the device can open. */
export const readSecretOf = (userId: string, kind: Kind): Promise<string> =>
  withFallback('读取账号密钥失败', '', () => read(userId, kind));

/** Answers whether it is safe on the device. */
export const saveSecretOf = (userId: string, kind: Kind, value: string): Promise<boolean> =>
  withFallback('保存账号密钥失败', false, () => write(userId, kind, value).then(() => true));

/** Forgets them all. */
export async function deleteSecretsOf(userId: string): Promise<void> {
  for (const kind of KINDS) await write(userId, kind, '');
}

/** The first stage of the account's password digest if the user asked to be remembered, else empty. */
export const rememberedCredential = (userId: string): Promise<string> => readSecretOf(userId, 'password');

/** Takes over what rows of an older version hold; what is kept already is newer. */
export async function migrateSecrets(rows: readonly SqlRow[]): Promise<void> {
  for (const row of rows) {
    const userId = text(row.user_id);
    for (const kind of KINDS) {
      const value = row[kind];
      if (userId && typeof value === 'string' && value && !(await read(userId, kind)))
        await write(userId, kind, value);
    }
  }
}

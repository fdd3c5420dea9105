import { text } from '#/base/record';
import { host, type SqlRow } from '#/platform/host';
import { withFallback } from './with_fallback';

// The credentials and biometric keys of the accounts. They are in the device's secret store, never in the database.

/** The kinds of secrets. Older versions stored them in the columns of `login_user` with the same names. */
const KINDS = ['password', 'finger_protect_key', 'finger_login_key'] as const;
type Kind = (typeof KINDS)[number];

const read = async (userId: string, kind: Kind): Promise<string> =>
  (await host.readSecret({ name: `${kind}_${userId}` })) ?? '';

const write = (userId: string, kind: Kind, value: string): Promise<void> =>
  host.writeSecret({ name: `${kind}_${userId}`, value: value || null });

/** Resolves to an empty text if there is no such secret, or if the device can't read it. */
export const readSecretOf = (userId: string, kind: Kind): Promise<string> =>
  withFallback('读取账号密钥失败', '', () => read(userId, kind));

/** Resolves to false if the secret can't be stored. An empty `value` deletes the secret. */
export const saveSecretOf = (userId: string, kind: Kind, value: string): Promise<boolean> =>
  withFallback('保存账号密钥失败', false, () => write(userId, kind, value).then(() => true));

/** The result of the first step of hashing the password. Empty if the user didn't ask to be remembered. */
export const rememberedCredential = (userId: string): Promise<string> => readSecretOf(userId, 'password');

/**
 * Copies the secrets from the database rows of an older version to the secret store. Secrets that the store already
 * contains are newer and stay unchanged.
 */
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

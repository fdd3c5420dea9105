import { text } from '#/base/record';
import { fromBase64 } from '#/platform/base64';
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
      const value = await plain(row[kind]);
      if (userId && value && !(await read(userId, kind))) await write(userId, kind, value);
    }
  }
}

const ENCIPHERED = 'gcm:';

/** A row holds its secrets as they are, or under a key of the device. Without that key they are lost. */
async function plain(value: unknown): Promise<string> {
  if (typeof value !== 'string') return '';
  if (!value.startsWith(ENCIPHERED)) return value;
  const key = await host.readSecret({ name: 'login_user_key' });
  try {
    const [keyBytes, bytes] = [key ?? '', value.slice(ENCIPHERED.length)].map(
      (part) => new Uint8Array(fromBase64(part)),
    ) as [Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>];
    const own = await crypto.subtle.importKey('raw', keyBytes, 'AES-GCM', false, ['decrypt']);
    const cipher = { name: 'AES-GCM', iv: bytes.subarray(0, 12) };
    return new TextDecoder().decode(await crypto.subtle.decrypt(cipher, own, bytes.subarray(12)));
  } catch {
    return '';
  }
}

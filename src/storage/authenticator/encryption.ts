import { cbc } from '@noble/ciphers/aes.js';
import { bytesToHex, concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { settings } from '#/base/settings';
import { fromBase64, toBase64 } from '#/platform/base64';
import { host } from '#/platform/host';

// Encrypts with AES-CBC. The password itself is the key: it is only padded or cut to the right length. This isn't as
// safe as a key derivation, but the backup files of all versions use this format.

const KEY = 'mfa_aes_key';
const IV_BYTES = 16;

/** The device's own key. Null if there is none yet. */
export const ownKey = (): Promise<string | null> => host.readSecret({ name: KEY });

/**
 * The keys that may decrypt a field of the database: the device's own key, and the fallback key. Older versions used
 * the fallback key when they couldn't read the device's own key.
 */
export async function decryptionKeys(): Promise<readonly string[]> {
  const own = await ownKey();
  return own ? [own, settings.MFA_FALLBACK_KEY] : [settings.MFA_FALLBACK_KEY];
}

/**
 * The device's own key. Created at the first call. Rejects if the key can't be read or stored, so that no data is
 * written without it.
 */
export const encryptionKey = (): Promise<string> =>
  (finding ??= findKey().finally(() => {
    finding = undefined;
  }));

/**
 * The running call of `findKey`. All callers wait for this call, because two calls at once could create two keys.
 * Everything that was encrypted with the first key would then be lost.
 */
let finding: Promise<string> | undefined;

async function findKey(): Promise<string> {
  const known = await ownKey();
  if (known) return known;
  const made = bytesToHex(randomBytes(32));
  await host.writeSecret({ name: KEY, value: made });
  return made;
}

/**
 * Encrypts a text for a field of the database. The result is the IV and the encrypted text, both in Base64, separated
 * by "|".
 */
export function encrypt(text: string, key: string): string {
  if (!text) return '';
  const bytes = encryptBytes(utf8ToBytes(text), key);
  return [bytes.subarray(0, IV_BYTES), bytes.subarray(IV_BYTES)].map(toBase64).join('|');
}

/** Throws if none of the keys is the right one. */
export function decrypt(cell: string, keys: readonly string[]): string {
  const parts = cell.split('|');
  if (parts.length !== 2) return cell; // returned unchanged, because it isn't encrypted
  const bytes = concatBytes(...parts.map(fromBase64));
  const [key, ...others] = keys;
  try {
    return decodeUtf8(decryptBytes(bytes, key!));
  } catch (error) {
    if (others.length === 0) throw error;
    return decrypt(cell, others);
  }
}

/** Returns the IV, followed by the encrypted bytes. */
export function encryptBytes(bytes: Uint8Array, password: string): Uint8Array {
  const iv = randomBytes(IV_BYTES);
  return concatBytes(iv, cbc(keyOf(password), iv).encrypt(bytes));
}

/** If the password is wrong, this throws or returns random bytes. */
export const decryptBytes = (bytes: Uint8Array, password: string): Uint8Array =>
  cbc(keyOf(password), bytes.subarray(0, IV_BYTES)).decrypt(bytes.subarray(IV_BYTES));

const utf8 = new TextDecoder('utf-8', { fatal: true });
/** Throws if the bytes aren't valid UTF-8. */
export const decodeUtf8 = (bytes: Uint8Array): string => utf8.decode(bytes);

/** Converts a text to a key: its bytes, padded with zeros to 16, 24 or 32 bytes. A longer text is cut to 32 bytes. */
function keyOf(text: string): Uint8Array {
  const bytes = utf8ToBytes(text);
  const key = new Uint8Array([16, 24].find((length) => bytes.length <= length) ?? 32);
  key.set(bytes.subarray(0, key.length));
  return key;
}

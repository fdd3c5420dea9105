import { cbc } from '@noble/ciphers/aes.js';
import { bytesToHex, concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { settings } from '#/base/settings';
import { fromBase64, toBase64 } from '#/platform/base64';
import { host } from '#/platform/host';

// AES-CBC under the characters of a text. For a password that is weak, but backup files of every version are made so.

const KEY = 'mfa_aes_key';
const IV_BYTES = 16;

/** What a cell may be encrypted with: the device's own key, or the one that older versions took without it. */
export async function decryptionKeys(): Promise<readonly string[]> {
  const own = await host.readSecret({ name: KEY });
  return own ? [own, settings.MFA_FALLBACK_KEY] : [settings.MFA_FALLBACK_KEY];
}

/** The device's own key, made when it is first needed. Nothing is written without it. */
export const encryptionKey = (): Promise<string> =>
  (finding ??= findKey().finally(() => {
    finding = undefined;
  }));

/** Who comes meanwhile gets the same: made twice, one key would be lost with all under it. */
let finding: Promise<string> | undefined;

async function findKey(): Promise<string> {
  const known = await host.readSecret({ name: KEY });
  if (known) return known;
  const made = bytesToHex(randomBytes(32));
  await host.writeSecret({ name: KEY, value: made });
  return made;
}

/** A text as a cell of the store: its IV and what it became, both in Base64. */
export function encrypt(text: string, key: string): string {
  if (!text) return '';
  const bytes = encryptBytes(utf8ToBytes(text), key);
  return [bytes.subarray(0, IV_BYTES), bytes.subarray(IV_BYTES)].map(toBase64).join('|');
}

/** Fails when none of the keys fits. */
export function decrypt(cell: string, keys: readonly string[]): string {
  const parts = cell.split('|');
  if (parts.length !== 2) return cell; // never encrypted
  const bytes = concatBytes(...parts.map(fromBase64));
  const [key, ...others] = keys;
  try {
    return decodeUtf8(decryptBytes(bytes, key!));
  } catch (error) {
    if (others.length === 0) throw error;
    return decrypt(cell, others);
  }
}

/** The IV comes first. */
export function encryptBytes(bytes: Uint8Array, password: string): Uint8Array {
  const iv = randomBytes(IV_BYTES);
  return concatBytes(iv, cbc(keyOf(password), iv).encrypt(bytes));
}

/** Fails, or answers nonsense, when the password is wrong. */
export const decryptBytes = (bytes: Uint8Array, password: string): Uint8Array =>
  cbc(keyOf(password), bytes.subarray(0, IV_BYTES)).decrypt(bytes.subarray(IV_BYTES));

const utf8 = new TextDecoder('utf-8', { fatal: true });
/** Fails for bytes that are no text. */
export const decodeUtf8 = (bytes: Uint8Array): string => utf8.decode(bytes);

/** The text's own bytes, filled up with zeros or cut to the length of a key. */
function keyOf(text: string): Uint8Array {
  const bytes = utf8ToBytes(text);
  const key = new Uint8Array([16, 24].find((length) => bytes.length <= length) ?? 32);
  key.set(bytes.subarray(0, key.length));
  return key;
}

import { hmac } from '@noble/hashes/hmac.js';
import { sha1 } from '@noble/hashes/legacy.js';
import { sha224, sha256, sha384, sha512 } from '@noble/hashes/sha2.js';
import type { AuthenticatorAccount, AuthenticatorCode } from './account';
import { currentTime } from './clock_sync';

// Creates one-time codes according to RFC 4226 (HOTP) and RFC 6238 (TOTP). Steam's codes are calculated in the same
// way, but written in letters.

const HASHES = { SHA1: sha1, SHA224: sha224, SHA256: sha256, SHA384: sha384, SHA512: sha512 } as const;
const BASE32 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
const STEAM = '23456789BCDFGHJKMNPQRTVWXY';
const STEAM_LENGTH = 5;

/**
 * Returns the codes of an account for one moment. For an invalid secret the codes are empty, and the account is still
 * listed, so that the user can correct it.
 */
export function generateCodes(service: AuthenticatorAccount, now = currentTime()): AuthenticatorCode {
  const { id, name, secret, updatedAt, authType, hotpCounter } = service;
  const period = service.period ?? 30;
  const key = decodeSecret(secret);
  // The counter of an HOTP account never increases here. The user can enter the same code again until the website
  // accepts it.
  const counter = authType === 'HOTP' ? (hotpCounter ?? 1) : Math.floor(now / 1000 / period);
  const timer = Math.floor(period - ((now / 1000) % period)) + 1;
  return {
    id,
    name,
    secret,
    updatedAt,
    current: key ? codeOf(service, key, counter) : '',
    next: key ? codeOf(service, key, counter + 1) : '',
    timer,
    progress: timer / period,
  };
}

/**
 * Whether codes can be created from this secret. Lower-case letters and spaces make it invalid: they aren't corrected.
 */
export const isValidSecret = (secret: string): boolean => decodeSecret(secret) !== undefined;

function codeOf(
  { authType, algorithm, digits }: AuthenticatorAccount,
  key: Uint8Array,
  counter: number,
): string {
  const bytes = new DataView(new ArrayBuffer(8));
  bytes.setBigUint64(0, BigInt(counter));
  const mac = hmac(HASHES[algorithm ?? 'SHA1'], key, new Uint8Array(bytes.buffer));
  const offset = mac.at(-1)! & 0xf;
  const value = new DataView(mac.buffer, mac.byteOffset).getUint32(offset) & 0x7fffffff;
  if (authType === 'STEAM') return inLetters(value);
  const length = digits ?? 6;
  return String(value % 10 ** length).padStart(length, '0');
}

/** Writes a number in Steam's letters, with the lowest digit first. */
const inLetters = (value: number): string =>
  Array.from(
    { length: STEAM_LENGTH },
    (_, place) => STEAM[Math.floor(value / STEAM.length ** place) % STEAM.length],
  ).join('');

/** Decodes Base32. The padding may be missing. Returns undefined if the text isn't Base32. */
function decodeSecret(secret: string): Uint8Array | undefined {
  if (!/^[A-Z2-7=]*$/.test(secret)) return undefined;
  const bytes: number[] = [];
  let [rest, bits] = [0, 0];
  for (const char of secret.split('=', 1)[0]!) {
    rest = ((rest << 5) | BASE32.indexOf(char)) & 0xfff;
    bits += 5;
    if (bits >= 8) bytes.push((rest >> (bits -= 8)) & 0xff);
  }
  return Uint8Array.from(bytes);
}

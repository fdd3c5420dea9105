import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { toBase64 } from '#/platform/base64';
import { settings } from './settings';

// The server's protocol needs these hashes. They are weak by today's standards, so don't use them to protect data on
// the device.

/** Returns the MD5 hash of the text, as 32 lower-case hexadecimal digits. */
export const md5Hex = (text: string): string => bytesToHex(md5(utf8ToBytes(text)));

/** Encodes the UTF-8 bytes of the text. */
export const textToBase64 = (text: string): string => toBase64(utf8ToBytes(text));

/** Returns the hash that the app stores instead of a password, for a remembered account. */
export function hashPassword(password: string): string {
  const escaped = password.replace(/["'<>\\]/g, (char) => `&#${char.charCodeAt(0)};`);
  return md5Hex(settings.PASSWORD_PREFIX + escaped + settings.PASSWORD_SUFFIX).slice(0, 19);
}

/** Returns the value that a sign-in sends as the password. `passwordHash` comes from `hashPassword`. */
export const hashForSignIn = (passwordHash: string): string => md5Hex(passwordHash).slice(0, 19);

/** Returns the contents of consecutive DER values, without their types and lengths. */
export function parseDer(der: Uint8Array = new Uint8Array()): Uint8Array[] {
  const values: Uint8Array[] = [];
  for (let at = 0; at < der.length;) {
    let length = der[at + 1] ?? 0;
    at += 2;
    if (length > 0x80) {
      const sizeBytes = length - 0x80;
      length = Number(bytesToBigInt(der.subarray(at, at + sizeBytes)));
      at += sizeBytes;
    }
    values.push(der.subarray(at, (at += length)));
  }
  return values;
}

/** Reads the bytes as one number, the highest byte first. */
export const bytesToBigInt = (bytes: Uint8Array): bigint => BigInt(`0x0${bytesToHex(bytes)}`);

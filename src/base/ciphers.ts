import { ecb } from '@noble/ciphers/aes.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { fromBase64, toBase64 } from '#/platform/base64';
import { bytesToBigInt, parseDer } from './crypto';
import { settings } from './settings';

// This module is large, and the first page doesn't need it. So it is loaded only when something has to be encrypted or
// decrypted.

/**
 * Encrypts with AES-ECB and returns Base64. The key consists of the UTF-8 bytes of `key`. By default, it is the key for
 * web-socket messages.
 */
export const aesEncrypt = (text: string, key = settings.SOCKET_AES_KEY): string =>
  toBase64(ecb(utf8ToBytes(key)).encrypt(utf8ToBytes(text)));

export const aesDecrypt = (base64: string, key = settings.SOCKET_AES_KEY): string =>
  utf8(ecb(utf8ToBytes(key)).decrypt(fromBase64(base64)));

/**
 * Encrypts block by block with the server's public RSA key, so that only the server can read the text. Returns Base64.
 */
export function encryptWithPublicKeyInChunks(text: string): string {
  const key = rsaKey(settings.SERVER_RSA_KEY);
  return toBase64(
    inPieces(utf8ToBytes(text), key.size - 11, (piece) => {
      const padding = crypto
        .getRandomValues(new Uint8Array(key.size - 3 - piece.length))
        .map((byte) => byte || 1);
      return rsa(Uint8Array.of(0, 2, ...padding, 0, ...piece), key);
    }),
  );
}

/**
 * Decrypts blocks that the server has encrypted with its private RSA key. Throws if the blocks were encrypted with
 * another key.
 */
export function decryptWithPublicKeyInChunks(base64: string): string {
  const key = rsaKey(settings.SERVER_RSA_KEY);
  return utf8(
    inPieces(fromBase64(base64), key.size, (block) => {
      const plain = rsa(block, key);
      const end = plain.indexOf(0, 2);
      const padded = plain[0] === 0 && plain[1] === 1 && end >= 10;
      if (!padded || plain.subarray(2, end).some((byte) => byte !== 0xff))
        throw new Error('Not a block of the server');
      return plain.subarray(end + 1);
    }),
  );
}

interface RsaKey {
  readonly modulus: bigint;
  readonly exponent: bigint;
  /** The number of bytes in a block. */
  readonly size: number;
}

/**
 * Reads the modulus and the exponent from a PEM public key. The lines "-----BEGIN …" and "-----END …" can be missing.
 */
function rsaKey(pem: string): RsaKey {
  const der = fromBase64(pem.replace(/-----[^-]+-----/g, ''));
  const [, bits] = parseDer(parseDer(der)[0]);
  const [modulus, exponent] = parseDer(parseDer(bits?.subarray(1))[0]).map(bytesToBigInt); // `subarray(1)` skips the first byte, which isn't part of the key
  if (!modulus || !exponent) throw new Error('Not an RSA public key');
  return { modulus, exponent, size: Math.floor(modulus.toString(2).length / 8) };
}

function rsa(block: Uint8Array, { modulus, exponent, size }: RsaKey): Uint8Array {
  let result = 1n;
  let square = bytesToBigInt(block) % modulus;
  for (let rest = exponent; rest > 0n; rest >>= 1n) {
    if (rest & 1n) result = (result * square) % modulus;
    square = (square * square) % modulus;
  }
  return Uint8Array.from(
    result
      .toString(16)
      .padStart(size * 2, '0')
      .match(/../g)!,
    (hex) => parseInt(hex, 16),
  );
}

function inPieces(bytes: Uint8Array, size: number, change: (piece: Uint8Array) => Uint8Array): Uint8Array {
  const changed: number[] = [];
  for (let at = 0; at < bytes.length; at += size) changed.push(...change(bytes.subarray(at, at + size)));
  return Uint8Array.from(changed);
}

const utf8 = (bytes: Uint8Array): string =>
  new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);

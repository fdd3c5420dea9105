import {
  constants,
  createCipheriv,
  createHash,
  generateKeyPairSync,
  privateDecrypt,
  privateEncrypt,
} from 'node:crypto';
import { beforeAll, expect, test } from 'vitest';
import {
  aesDecrypt,
  aesEncrypt,
  decryptWithPublicKeyInChunks,
  encryptWithPublicKeyInChunks,
} from './ciphers';
import { hashForSignIn, hashPassword, md5Hex, textToBase64 } from './crypto';
import { loadSettings } from './settings';

const server = generateKeyPairSync('rsa', { modulusLength: 1024 });
const SOCKET_AES_KEY = '0123456789abcdef';
const TEXTS = ['', 'a', '域名 😀 "x"', 'x'.repeat(117), '国'.repeat(300)];

beforeAll(() =>
  loadSettings(
    new Proxy(
      {},
      {
        get: (_, name) =>
          ({
            SERVER_RSA_KEY: server.publicKey.export({ type: 'spki', format: 'pem' }),
            SOCKET_AES_KEY,
            PASSWORD_PREFIX: '[pre]:',
            PASSWORD_SUFFIX: ':suf]',
          })[name as string] ?? 'x',
      },
    ),
  ),
);

const md5 = (text: string) => createHash('md5').update(text).digest('hex');

/** Passes each block of `size` bytes through `pass`, and joins the results. */
const blocks = (bytes: Buffer, size: number, pass: (piece: Buffer) => Buffer) =>
  Buffer.concat(
    Array.from({ length: Math.ceil(bytes.length / size) }, (_, i) =>
      pass(bytes.subarray(i * size, (i + 1) * size)),
    ),
  );

test.each(TEXTS)('MD5, Base64 and AES give the same results as Node for the text %# of `TEXTS`', (text) => {
  expect(md5Hex(text)).toBe(md5(text));
  expect(textToBase64(text)).toBe(Buffer.from(text).toString('base64'));

  for (const key of [SOCKET_AES_KEY, md5('long')]) {
    const cipher = createCipheriv(`aes-${key.length * 8}-ecb`, key, null);
    const expected = cipher.update(text, 'utf8', 'base64') + cipher.final('base64');
    expect(aesEncrypt(text, key)).toBe(expected);
    expect(aesDecrypt(expected, key)).toBe(text);
  }
});

test.each(TEXTS)(
  "for the text %# of `TEXTS`, the app and the server can decrypt each other's RSA blocks",
  (text) => {
    const { privateKey } = server;
    const padding = constants.RSA_NO_PADDING;
    const sent = Buffer.from(encryptWithPublicKeyInChunks(text), 'base64');
    const read = blocks(sent, 128, (block) => {
      const plain = privateDecrypt({ key: privateKey, padding }, block);
      expect([...plain.subarray(0, 2)]).toEqual([0, 2]);
      const end = plain.indexOf(0, 2);
      expect(end).toBeGreaterThanOrEqual(10);
      return plain.subarray(end + 1);
    });
    expect(read.toString()).toBe(text);
    expect(sent.length).toBe(Math.ceil(Buffer.byteLength(text) / 117) * 128);

    const answer = blocks(Buffer.from(text), 117, (piece) => privateEncrypt(privateKey, piece));
    expect(decryptWithPublicKeyInChunks(answer.toString('base64'))).toBe(text);
  },
);

test('decrypting throws if the text is not from the server', () => {
  const forged = encryptWithPublicKeyInChunks('for the server only');
  for (const text of [forged, '*', forged.slice(0, 40), Buffer.alloc(128).toString('base64')])
    expect(() => decryptWithPublicKeyInChunks(text)).toThrow();
  for (const text of ['*', 'YWJj', forged, aesEncrypt('x', md5('other'))])
    expect(() => aesDecrypt(text)).toThrow();
});

test('hashPassword() hashes the HTML-escaped password, and hashForSignIn() hashes the result again', () => {
  const kept = hashPassword(`a"b'c<d>e\\f&`);
  expect(kept).toBe(md5('[pre]:a&#34;b&#39;c&#60;d&#62;e&#92;f&:suf]').slice(0, 19));
  expect(hashForSignIn(kept)).toBe(md5(kept).slice(0, 19));
});

import {
  constants,
  createCipheriv,
  createDecipheriv,
  createHash,
  createPrivateKey,
  privateDecrypt,
  privateEncrypt,
} from 'node:crypto';

export const md5 = (text: string): string => createHash('md5').update(text).digest('hex');

/** Encrypts with AES in ECB mode and returns Base64. The key has 16, 24 or 32 ASCII characters. */
export function aesEncrypt(text: string, key: string): string {
  const cipher = createCipheriv(`aes-${key.length * 8}-ecb`, key, null);
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64');
}

export function aesDecrypt(base64: string, key: string): string {
  const cipher = createDecipheriv(`aes-${key.length * 8}-ecb`, key, null);
  return cipher.update(base64, 'base64', 'utf8') + cipher.final('utf8');
}

const BLOCK = 128;

/** The private RSA key of the server. Apps encrypt their messages with the public key. */
export class ServerKey {
  private readonly key;

  constructor(pem: string) {
    this.key = createPrivateKey(pem);
  }

  /**
   * Decrypts what an app encrypted with the public key. Removes the PKCS #1 padding itself, because Node no longer
   * does.
   */
  open(base64: string): string {
    const options = { key: this.key, padding: constants.RSA_NO_PADDING };
    return inPieces(Buffer.from(base64, 'base64'), BLOCK, (block) => {
      const plain = privateDecrypt(options, block);
      if (plain[0] !== 0 || plain[1] !== 2) throw new Error('an RSA block is not padded for encryption');
      return plain.subarray(plain.indexOf(0, 2) + 1);
    }).toString();
  }

  /** Encrypts with the private key: every app can read the result, but only the server can create it. */
  seal(text: string): string {
    return inPieces(Buffer.from(text), BLOCK - 11, (piece) => privateEncrypt(this.key, piece)).toString(
      'base64',
    );
  }
}

function inPieces(bytes: Buffer, size: number, turn: (piece: Buffer) => Buffer): Buffer {
  const pieces: Buffer[] = [];
  for (let at = 0; at < bytes.length; at += size) pieces.push(turn(bytes.subarray(at, at + size)));
  return Buffer.concat(pieces);
}

/** The digest that apps send instead of a password. */
export function passwordDigest(password: string, prefix: string, suffix: string): string {
  const escapes = { '"': '&#34;', "'": '&#39;', '<': '&#60;', '>': '&#62;', '\\': '&#92;' };
  const escaped = Object.entries(escapes).reduce(
    (text, [char, code]) => text.replaceAll(char, code),
    password,
  );
  return md5(md5(prefix + escaped + suffix).slice(0, 19)).slice(0, 19);
}

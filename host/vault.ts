import { createCipheriv, createDecipheriv, randomBytes, randomUUID } from 'node:crypto';
import { renameSync } from 'node:fs';
import { join } from 'node:path';
import { readIfExists, writeAtomically } from './documents';

const KEY_BYTES = 32;

/**
 * Stores texts in one encrypted file. The key is in the same folder. Only the owner of the files can read them. A file
 * that can't be decrypted counts as empty. After any other error, such as a failed read, nothing is overwritten.
 */
export class Vault {
  constructor(
    private readonly folder: string,
    private readonly file: string,
  ) {}

  read(name: string): string | null {
    return this.load().get(name) ?? null;
  }

  /** Stores a text under this name. If `value` is null, deletes the text. */
  write(name: string, value: string | null): void {
    const texts = this.load();
    if (value === null) texts.delete(name);
    else texts.set(name, value);

    const nonce = randomBytes(12);
    const cipher = createCipheriv('aes-256-gcm', this.key(), nonce);
    const sealed = [cipher.update(JSON.stringify([...texts])), cipher.final()];
    writeAtomically(join(this.folder, this.file), Buffer.concat([nonce, cipher.getAuthTag(), ...sealed]));
  }

  private load(): Map<string, string> {
    const place = join(this.folder, this.file);
    const bytes = readIfExists(place);
    if (!bytes) return new Map();
    const key = this.key();
    try {
      const cipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, 12));
      cipher.setAuthTag(bytes.subarray(12, 28));
      const json = Buffer.concat([cipher.update(bytes.subarray(28)), cipher.final()]).toString();
      return new Map(JSON.parse(json) as [string, string][]);
    } catch {
      // The file is damaged, or its key is lost.
      setAside(place);
      return new Map();
    }
  }

  private key(): Buffer {
    const place = join(this.folder, 'key');
    const known = readIfExists(place);
    if (known?.length === KEY_BYTES) return known;
    if (known) setAside(place);
    const made = randomBytes(KEY_BYTES);
    writeAtomically(place, made);
    return made;
  }
}

/**
 * Renames a damaged file, so that a new file can replace it. Each damaged file gets another name: if the user finds the
 * lost key, the first of them can still be decrypted.
 */
const setAside = (place: string): void => renameSync(place, `${place}.damaged-${randomUUID()}`);

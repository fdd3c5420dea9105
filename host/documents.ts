import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, resolve, sep } from 'node:path';
import { type Host, HostError } from '../src/platform/host';

/** Returns the full path of a file below a folder. Throws `refused` if the path leads out of the folder. */
export function resolveBelow(folder: string, path: string): string {
  const place = resolve(folder, path);
  if (!place.startsWith(resolve(folder) + sep)) throw new HostError('refused', `"${path}" leaves the folder`);
  return place;
}

/** Returns undefined if the file doesn't exist. */
export function readIfExists(place: string): Buffer | undefined {
  try {
    return readFileSync(place);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
    throw error;
  }
}

/**
 * Writes a file, and keeps the old file until the new file is complete. Synchronous, so that the later of two writes
 * wins.
 */
export function writeAtomically(place: string, content: string | Uint8Array): void {
  mkdirSync(dirname(place), { recursive: true, mode: 0o700 });
  writeFileSync(`${place}.new`, content, { mode: 0o600, flush: true });
  renameSync(`${place}.new`, place);
}

export const documents = (folder: string): Pick<Host, 'readFile' | 'writeFile' | 'deleteFile'> => ({
  readFile: async ({ path }) => {
    const bytes = readIfExists(resolveBelow(folder, path));
    return bytes ? new Uint8Array(bytes) : null;
  },
  writeFile: async ({ path, bytes }) => writeAtomically(resolveBelow(folder, path), bytes),
  deleteFile: async ({ path }) => rmSync(resolveBelow(folder, path), { force: true }),
});

import { chmodSync, mkdirSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join, resolve } from 'node:path';

/**
 * Locks the folder for this process, because a second host would overwrite the data of the first one. If another
 * process has the lock, the error contains the address of the app there. The operating system releases the lock when
 * this process ends, even after a crash.
 */
export async function lockFolder(folder: string, address: Promise<string>): Promise<Server> {
  mkdirSync(folder, { recursive: true });
  chmodSync(folder, 0o700); // the address contains the key to the host, so other users must not read it
  const place = process.platform === 'win32' ? join('\\\\?\\pipe', resolve(folder)) : join(folder, 'running');
  const holder = createServer(async (visitor) => visitor.on('error', () => undefined).end(await address));
  holder.unref();
  while (!(await isFree(place, holder))) {
    const other = await ask(place);
    if (other) throw new Error(`The app runs already, at ${other}`);
    rmSync(place, { force: true });
  }
  return holder;
}

/**
 * Whether this process has got the lock. Also true if the file system doesn't support sockets: the folder can't be
 * locked there.
 */
const isFree = (place: string, holder: Server): Promise<boolean> =>
  new Promise((done) => {
    holder.once('error', ({ code }: NodeJS.ErrnoException) => done(code !== 'EADDRINUSE'));
    holder.listen(place, () => done(true));
  });

/** Returns the address of the app that has the lock. Empty if that process has ended. */
const ask = (place: string): Promise<string> =>
  new Promise((done) => {
    let answer = '';
    const visitor = connect(place);
    visitor.on('data', (part) => (answer += part.toString()));
    visitor.on('error', () => undefined);
    visitor.on('close', () => done(answer));
  });

import { chmodSync, mkdirSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join, resolve } from 'node:path';

/**
 * Keeps the folder for this process: a second host in it would overwrite what the first one writes. Whoever comes is told
 * the address of the app. The system ends the hold with the process, however that ends.
 */
export async function lockFolder(folder: string, address: Promise<string>): Promise<Server> {
  mkdirSync(folder, { recursive: true });
  chmodSync(folder, 0o700); // the address lets in whoever knows it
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

/** Where the file system has no place for sockets, nobody can be kept out. */
const isFree = (place: string, holder: Server): Promise<boolean> =>
  new Promise((done) => {
    holder.once('error', ({ code }: NodeJS.ErrnoException) => done(code !== 'EADDRINUSE'));
    holder.listen(place, () => done(true));
  });

/** Nothing where the one who held the place has died. */
const ask = (place: string): Promise<string> =>
  new Promise((done) => {
    let answer = '';
    const visitor = connect(place);
    visitor.on('data', (part) => (answer += part.toString()));
    visitor.on('error', () => undefined);
    visitor.on('close', () => done(answer));
  });

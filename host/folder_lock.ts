import { chmodSync, existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join, resolve } from 'node:path';

/**
 * The first reply to a process that asks for the app's address. Sent at once, to show that this process isn't
 * suspended. The address follows when the app has started.
 */
const RUNNING = ' ';
const SILENT_MS = 5_000;

/**
 * Locks the folder for this process, because a second host would overwrite the data of the first one. If another
 * process has the lock, the error contains the address of the app in that process. The operating system releases the
 * lock when this process ends, even after a crash.
 *
 * The lock is a socket file with a number in its name. A killed process leaves its file. The next process doesn't
 * replace this file, but creates a file with the next number. Otherwise, two processes that start at the same moment
 * could replace each other's lock.
 */
export async function lockFolder(folder: string, address: Promise<string>): Promise<Server> {
  mkdirSync(folder, { recursive: true });
  chmodSync(folder, 0o700); // the address contains the key to the host, so other users must not read it
  const placeOf = (number: number) => {
    const name = `running-${number}`;
    return process.platform === 'win32' ? join('\\\\?\\pipe', resolve(folder), name) : join(folder, name);
  };
  const holder = createServer(async (visitor) => {
    visitor.on('error', () => undefined).write(RUNNING);
    visitor.end(await address);
  });
  holder.unref();

  const old = readdirSync(folder).flatMap((name) => Number(/^running-(\d+)$/.exec(name)?.[1] ?? []));
  let number = Math.max(1, ...old);
  while (!(await tryLock(placeOf(number), holder))) {
    const other = await ask(placeOf(number));
    if (other) throw new Error(`The app runs already, at ${other}`);
    if (existsSync(placeOf(number))) number++;
  }
  // Deletes the socket files of old locks, but keeps the file with the previous number. Otherwise, another process that
  // is starting now could create this file, and would also believe that it has the lock.
  for (const each of old) if (each < number - 1) rmSync(placeOf(each), { force: true });
  return holder;
}

/**
 * Creates the socket file `place`. Resolves to whether this process has got the lock. Also resolves to true if the file
 * system doesn't support sockets, because such a folder can't be locked.
 */
const tryLock = (place: string, holder: Server): Promise<boolean> =>
  new Promise((done) => {
    holder.once('error', ({ code }: NodeJS.ErrnoException) => done(code !== 'EADDRINUSE'));
    holder.listen(place, () => done(true));
  });

/**
 * Returns the address of the app that has the lock. Waits while that app is starting. Returns an empty text if the
 * process of that app has ended.
 */
const ask = (place: string): Promise<string> =>
  new Promise((done, fail) => {
    let answer = '';
    const visitor = connect(place);
    visitor.setTimeout(SILENT_MS, () => {
      fail(
        new Error('The app runs already, but does not respond. After Ctrl+Z, the command "fg" continues it.'),
      );
      visitor.destroy();
    });
    visitor.on('data', (part) => {
      visitor.setTimeout(0);
      answer += part.toString();
    });
    visitor.on('error', () => undefined);
    visitor.on('close', () => done(answer.trim()));
  });

import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { afterAll } from 'vitest';
import type { Port } from '#/platform/bridge';
import { newFolder } from './desk';

const LIBRARIES = ['com.android.json.jar', 'sqlite-jdbc.jar'].map((jar) => `/usr/share/java/${jar}`);
/** The tests are too short for the JVM's slower optimizations to pay off. */
const QUICK = ['-XX:TieredStopAtLevel=1', '-XX:+UseSerialGC'];

let classes: string | undefined;

function compiled(): string {
  const folder = newFolder();
  const options = [...QUICK.map((option) => `-J${option}`), '-sourcepath', 'android/src', '-implicit:none'];
  const programs = ['JvmHost', 'FileSteps'].map((name) => `tests/java/${name}.java`);
  execFileSync('javac', [...options, '-cp', LIBRARIES.join(':'), '-d', folder, ...programs]);
  return folder;
}

interface JavaHostOptions {
  /** The settings of the app. By default those in the package. */
  readonly settings?: Readonly<Record<string, string>>;
  /** The folder for the app's data. By default a new one. */
  readonly folder?: string;
  readonly jvm?: readonly string[];
}

/** Starts the phone's host on this machine's JVM, and returns the connection to it. */
export function startJavaHost(
  code: readonly string[],
  { settings, folder = newFolder(), jvm = [] }: JavaHostOptions = {},
): Port {
  classes ??= compiled();
  const path = [classes, ...code, ...LIBRARIES].join(':');
  const args = [folder, ...(settings ? [JSON.stringify(settings)] : [])];
  const host = spawn('java', [...QUICK, ...jvm, '-cp', path, 'JvmHost', ...args], {
    stdio: ['pipe', 'pipe', 'inherit'],
  });
  afterAll(() => host.kill());
  return {
    send: (message) => host.stdin.write(`${message}\n`),
    onMessage: (take) => createInterface({ input: host.stdout }).on('line', take),
    onClose: (react) => host.on('close', react),
  };
}

/**
 * Follows the changes that a host makes in a folder, and copies the folder after each change. Each copy contains the
 * data that would remain if the host was killed at this moment.
 *
 * Returns the folder of the copies, and the JVM options for the host.
 */
export async function followSteps(folder: string) {
  const copies = newFolder();
  const follower = spawn('java', [...QUICK, '-cp', (classes ??= compiled()), 'FileSteps', folder, copies], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  afterAll(() => follower.kill());
  const [address] = (await once(createInterface({ input: follower.stdout }), 'line')) as [string];
  return { copies, jvm: [`-agentlib:jdwp=transport=dt_socket,address=${address}`] };
}

import { execFileSync, spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { afterAll } from 'vitest';
import type { Port } from '#/platform/bridge';
import { newFolder } from './desk';

const LIBRARIES = ['com.android.json.jar', 'sqlite-jdbc.jar'].map((jar) => `/usr/share/java/${jar}`);
/** The tests are over before more would pay. */
const QUICK = ['-XX:TieredStopAtLevel=1', '-XX:+UseSerialGC'];

let classes: string | undefined;

function compiled(): string {
  const folder = newFolder();
  const options = [...QUICK.map((option) => `-J${option}`), '-sourcepath', 'android/src', '-implicit:none'];
  execFileSync('javac', [...options, '-cp', LIBRARIES.join(':'), '-d', folder, 'tests/java/JvmHost.java']);
  return folder;
}

interface JavaHostOptions {
  /** In place of the package's own. */
  readonly settings?: Readonly<Record<string, string>>;
  /** Where the app keeps its data. */
  readonly folder?: string;
  readonly jvm?: readonly string[];
}

/** Starts the phone's host on this machine's JVM, and answers the way to it. */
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

import { execFileSync, spawn } from 'node:child_process';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { afterAll } from 'vitest';
import type { Port } from '#/platform/bridge';
import { newFolder } from './desk';

const LIBRARIES = ['com.android.json.jar', 'sqlite-jdbc.jar'].map((jar) => `/usr/share/java/${jar}`);

/** Starts the phone's host on this machine's JVM, and answers the way to it. */
export function startJavaHost(
  classPath: readonly string[],
  settings?: Readonly<Record<string, string>>,
  options: readonly string[] = [],
): Port {
  const folder = newFolder();
  const path = [folder, ...classPath, ...LIBRARIES].join(':');
  const sources = ['-sourcepath', 'android/src', '-implicit:none'];
  execFileSync('javac', [...sources, '-cp', path, '-d', folder, 'tests/java/JvmHost.java']);
  const args = [join(folder, 'data'), ...(settings ? [JSON.stringify(settings)] : [])];
  const host = spawn('java', [...options, '-cp', path, 'JvmHost', ...args], {
    stdio: ['pipe', 'pipe', 'inherit'],
  });
  afterAll(() => host.kill());
  return {
    send: (message) => host.stdin.write(`${message}\n`),
    onMessage: (take) => createInterface({ input: host.stdout }).on('line', take),
    onClose: (react) => host.on('close', react),
  };
}

import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Creates one folder for all files that a test run writes, and deletes it at the end. */
export default function tempFolder(): () => void {
  const folder = mkdtempSync(join(tmpdir(), 'tests-'));
  // Chromium also writes to the configuration and cache folders of the user, even with its own profile.
  for (const name of ['TMPDIR', 'XDG_CONFIG_HOME', 'XDG_CACHE_HOME']) process.env[name] = folder;
  return () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
}

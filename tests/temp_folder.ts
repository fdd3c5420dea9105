import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** All that a run of the tests writes lies in one folder, which goes with it. */
export default function tempFolder(): () => void {
  const folder = mkdtempSync(join(tmpdir(), 'tests-'));
  // Chromium writes into the folders of its user, whatever profile it is given.
  for (const name of ['TMPDIR', 'XDG_CONFIG_HOME', 'XDG_CACHE_HOME']) process.env[name] = folder;
  return () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
}

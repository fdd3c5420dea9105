import { readdirSync, readFileSync } from 'node:fs';

/**
 * Returns the names of all calls in `src/api` whose source code matches `which`. The source code of a call begins with
 * its name.
 */
export function callNames(which: RegExp): readonly string[] {
  const files = readdirSync('src/api', { recursive: true, encoding: 'utf8' });
  const sources = files.filter((name) => /(?<!\.test)\.ts$/.test(name));
  const code = sources.map((name) => readFileSync(`src/api/${name}`, 'utf8')).join('\n');
  const calls = code.split(/^(?:export )?const /m);
  return calls
    .filter((each) => which.test(each))
    .map((each) => /^\w+/.exec(each)![0])
    .sort();
}

/** Finds the calls that count as orders: their `idempotencyKey` is a list of fields. */
export const ORDERS = /= call\([^]*idempotencyKey: \[/;

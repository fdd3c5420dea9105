import type { Result } from './measure';

/** A file is a bench: it exports one function, which answers what it has measured. */
const benches = import.meta.glob<() => Promise<readonly Result[]>>('./*_bench.ts', { import: 'default' });

// `npm run bench` runs all of them, `npm run bench -- request list` those with one of the words in their names.
const words = process.argv.slice(2);
const selected = Object.keys(benches).filter(
  (file) => words.length === 0 || words.some((word) => file.includes(word)),
);

const results: Result[] = [];
for (const file of selected) {
  const bench = await benches[file]!();
  results.push(...(await bench()));
}
console.table(results.map((result) => ({ ...result, value: Number(result.value.toPrecision(3)) })));

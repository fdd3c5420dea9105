import type { Result } from './measure';

/** The benchmarks by file name. Each file exports one function, which resolves to its results. */
const benches = import.meta.glob<() => Promise<readonly Result[]>>('./*_bench.ts', { import: 'default' });

// `npm run bench` runs all benchmarks. `npm run bench -- request list` runs those whose file name contains one of these
// words.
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

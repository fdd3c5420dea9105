import { runnerImport } from 'vite';

await runnerImport('./bench/run.ts', {
  mode: 'production',
  // The package `punycode` has two builds. Without this alias, Node would load the older build.
  resolve: { alias: { 'punycode/': 'punycode/punycode.es6.js' }, noExternal: ['punycode'] },
});
process.exit();

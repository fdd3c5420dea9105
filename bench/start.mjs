import { runnerImport } from 'vite';

await runnerImport('./bench/run.ts', {
  mode: 'production',
  // The package has two builds. Without this alias, Node would load the older one.
  resolve: { alias: { 'punycode/': 'punycode/punycode.es6.js' }, noExternal: ['punycode'] },
});
process.exit();

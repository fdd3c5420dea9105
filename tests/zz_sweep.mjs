import { runnerImport } from 'vite';

await runnerImport('./tests/zz_sweep.ts', {
  mode: 'production',
  // Node would take the older of this package's two forms.
  resolve: { alias: { 'punycode/': 'punycode/punycode.es6.js' }, noExternal: ['punycode'] },
});
process.exit();

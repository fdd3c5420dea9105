import { runnerImport } from 'vite';

const { module } = await runnerImport('./android/packages.ts');
await module.buildAll();

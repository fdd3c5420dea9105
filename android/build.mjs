/*
 * Runs the package build, written in TypeScript, through Vite.
 */
import { runnerImport } from 'vite';

const { module } = await runnerImport('./android/packages.ts');
try {
  await module.buildAll();
} catch ({ message }) {
  console.error(message);
  // Unlike `process.exit()`, this lets pending output finish.
  process.exitCode = 1;
}

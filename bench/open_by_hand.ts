import type { Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';

declare global {
  interface Window {
    byHand: typeof import('./by_hand');
  }
}

let script: Promise<string> | undefined;

async function builtScript(): Promise<string> {
  const [built] = (await build({
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: 'bench/by_hand.ts', formats: ['iife'], name: 'byHand' },
      rolldownOptions: { output: { codeSplitting: false } },
    },
  })) as Rolldown.RolldownOutput[];
  return built!.output[0].code;
}

/**
 * Loads the app's own page, but with the script `by_hand.ts` in place of the app's scripts. `styles` is the HTML of the
 * links to the app's styles.
 */
export async function openByHand(page: Page, url: string, styles: string): Promise<void> {
  await page.route('**/*.js', (route) => route.abort());
  await page.goto(url);
  await page.addScriptTag({ content: await (script ??= builtScript()) });
  await page.evaluate(async (links) => {
    document.head.insertAdjacentHTML('beforeend', links);
    await window.byHand.prepare();
  }, styles);
}

/*
 * Builds the list page into one script, opens it in two pages of one browser and lets `byHand`
 * take over the second one. Each task then runs alternately in both pages. Afterwards their HTML
 * must be equal, because the times can't be compared if the pages draw different things. All tasks
 * use the same two pages, so each one starts from the state that the previous one left.
 */
import { execSync } from 'node:child_process';
import { chromium, type Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import type { Result } from './measure';

/**
 * Measures a list of 2,000 rows. Compares it with hand-written code that draws the same rows. Both only draw the
 * visible rows.
 */
export default async function lists(): Promise<readonly Result[]> {
  // The output stays in memory. As an `iife` named `lists`, the script puts its exports into a
  // global variable `lists`, which the `evaluate` calls below need.
  const [built] = (await build({
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: 'bench/list_page.tsx', formats: ['iife'], name: 'lists' },
      rolldownOptions: { output: { codeSplitting: false } },
    },
  })) as Rolldown.RolldownOutput[];
  const executablePath = execSync('command -v chromium', { encoding: 'utf8' }).trim();
  const browser = await chromium.launch({ executablePath, args: ['--no-sandbox'] });
  const open = async () => {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    for (const part of built!.output) {
      if (part.type === 'chunk') await page.addScriptTag({ content: part.code });
      else if (/^[^.]+\.css$/.test(part.fileName)) await page.addStyleTag({ content: String(part.source) });
    }
    await page.evaluate('lists.app()');
    await page.locator('[data-chosen]').nth(10).waitFor();
    return page;
  };
  const app = await open();
  const byHand = await open();
  // Makes the app draw the parts that it shows only with a text or a selection. `byHand` copies
  // them and then clears both, so the two pages start alike.
  await byHand.fill('input', '1');
  await byHand.locator('[data-chosen] [role=checkbox]').first().click();
  await byHand.evaluate('lists.byHand()');

  const results: Result[] = [];
  for (const task of ['select all', 'toggle one', 'type a filter'] as const) {
    let [own, plain] = [Infinity, Infinity];
    // Measures the two pages alternately and takes the shortest times, because other programs may slow down some of the
    // runs.
    for (let round = 0; round < 10; round++) {
      own = Math.min(own, await timeOf(app, task));
      plain = Math.min(plain, await timeOf(byHand, task));
    }
    if ((await drawnBy(app)) !== (await drawnBy(byHand)))
      throw new Error(`By hand, "${task}" draws something else`);
    results.push(
      { name: `2,000 rows: ${task}`, value: own, unit: 'ms' },
      { name: '  drawn by hand', value: plain, unit: 'ms' },
      { name: '  app / by hand', value: own / plain, unit: 'times', aim: 1.5 },
    );
  }
  await browser.close();
  return results;
}

const drawnBy = (page: Page) => page.locator('main').innerHTML();

/** The median time from a tap until the layout of the page is complete, in milliseconds. */
const timeOf = (page: Page, task: 'select all' | 'toggle one' | 'type a filter') =>
  page.evaluate(async (name) => {
    const boxes = [...document.querySelectorAll<HTMLElement>('main [role=checkbox]')];
    const search = document.querySelector('input')!;
    let typed = 0;
    const tasks = {
      'select all': () => boxes.at(-1)!.click(),
      'toggle one': () => boxes[3]!.click(),
      'type a filter': () => {
        // Each text differs from the one before, so every run has to filter again. The 60 runs are
        // ten full cycles, so each call ends with an empty search.
        search.value = ['1', '12', '127', '12', '1', ''][typed++ % 6]!;
        search.dispatchEvent(new Event('input', { bubbles: true }));
      },
    };
    // A message arrives as a new task, so updates that were queued as microtasks are finished by
    // then.
    const channel = new MessageChannel();
    const drawn = () =>
      new Promise<void>((done) => {
        channel.port1.onmessage = () => done();
        channel.port2.postMessage(0);
      });
    const taken: number[] = [];
    for (let run = 0; run < 60; run++) {
      const start = performance.now();
      tasks[name]();
      await drawn();
      // Reading a size forces the layout to happen now, so that its cost is part of the measured
      // time.
      document.body.getBoundingClientRect();
      taken.push(performance.now() - start);
      // Waits for the next frame outside the measured time, so that runs don't pile up within one
      // frame.
      await new Promise(requestAnimationFrame);
    }
    return taken.sort((a, b) => a - b)[30]!;
  }, task);

import type { CDPSession, Locator, Page } from 'playwright-core';
import { startUsedApp } from '../tests/used_app';
import type { Result } from './measure';
import { openByHand } from './open_by_hand';

const ROWS = 3000;
const CONDITIONS = 'ymhz ymgc ymcd ymfz dqsj ymzt ymmb ymzcs zcsj gjz_cha2 ymlx jzls'.split(' ');
/** Every domain matches all conditions of this search. */
const SEARCH = {
  type: 'myDomain',
  status: '0',
  params: {
    returnParams: {
      map: Object.fromEntries(CONDITIONS.map((key) => [key, ''])),
      list: CONDITIONS.map((key) => ({ key, value: '1', text1: key, text2: '1' })),
    },
    isFilter: true,
  },
};

/**
 * Measures the list of domains with 3,000 rows, on a CPU slowed down to a quarter of its speed, like a phone. Compares
 * another filter with a hand-written page that sends the same request and draws the same rows.
 */
export default async function domains(): Promise<readonly Result[]> {
  const { app, browser, stop } = await startUsedApp({ built: true });
  const { world } = app.sandbox;
  for (const { name } of world.domainsOf(world.trader).slice(ROWS)) world.domains.delete(name);
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  const search = encodeURIComponent(JSON.stringify(SEARCH));
  await page.goto(`${app.url}#/app/user/domain/my_domains_search_result?data=${search}`);
  await loadAll(page);
  await page.getByRole('button', { name: '展开' }).tap();

  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const all = page.getByRole('checkbox', { name: '全选' });
  const selecting: number[] = [];
  for (let tap = 0; tap < 20; tap++) selecting.push(await paintedAfter(page, all));
  await all.tap();
  const opening: number[] = [];
  for (let tap = 0; tap < 10; tap++) {
    await page.waitForTimeout(800); // waits, because the app ignores a second tap within 800 ms
    opening.push(await paintedAfter(page, page.getByRole('button', { name: '批量操作' })));
    await page.getByRole('button', { name: '批量出售' }).waitFor();
    await page.keyboard.press('Escape');
    await page.getByRole('button', { name: '批量出售' }).waitFor({ state: 'detached' });
  }
  const [styles, main] = await page.evaluate(() => [
    [...document.querySelectorAll('link[rel=stylesheet]')].map((link) => link.outerHTML).join(''),
    document.querySelector('main')!.outerHTML,
  ]);
  const [filtering, plain]: [number[], number[]] = [[], []];
  for (const key of CONDITIONS)
    filtering.push(await busyUntilRows(page, devTools, page.getByRole('button', { name: `${key}:1` })));
  await page.close(); // the host serves only one window

  const byHand = await context.newPage();
  const slow = await context.newCDPSession(byHand);
  await openByHand(byHand, app.url, styles!);
  await byHand.evaluate((html) => void (document.body.innerHTML = html), main!);
  await slow.send('Performance.enable', { timeDomain: 'threadTicks' });
  await slow.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  for (const key of CONDITIONS) plain.push(await busyByHand(byHand, slow, `${key}:1`));
  await stop();
  const [own, hand] = [Math.min(...filtering), Math.min(...plain)];
  // Takes the shortest times, because other programs may slow down some of the runs.
  return [
    { name: '3,000 domains: select all', value: Math.min(...selecting), unit: 'ms', aim: 100 },
    { name: '3,000 selected domains: open the menu', value: Math.min(...opening), unit: 'ms', aim: 100 },
    { name: 'another filter, without the wait', value: own, unit: 'ms' },
    { name: '  drawn by hand', value: hand, unit: 'ms' },
    { name: '  app / by hand', value: own / hand, unit: 'times', aim: 3 },
  ];
}

async function loadAll(page: Page): Promise<void> {
  await page.getByText('域名（50/').waitFor();
  await page.mouse.move(200, 400);
  while ((await page.getByText(`域名（${ROWS}/`).count()) === 0) {
    await page.mouse.wheel(0, 9999);
    await page.waitForTimeout(20);
  }
}

/** The time from a tap until the next frame is painted, as measured by the browser's event timing. */
async function paintedAfter(page: Page, button: Locator): Promise<number> {
  const painted = page.evaluate<number>(`new Promise((done) => {
    const observer = new PerformanceObserver((list) => {
      const click = list.getEntries().find(({ name }) => name === 'click');
      if (click) done(click.duration);
    });
    observer.observe({ type: 'event', durationThreshold: 16 });
  })`);
  await button.tap();
  return painted;
}

/** The CPU time that the page uses from a tap until the new rows are painted. */
async function busyUntilRows(page: Page, devTools: CDPSession, button: Locator): Promise<number> {
  const { x, y } = (await button.boundingBox())!;
  const painted = page.evaluate(`new Promise((done) => {
    const list = document.querySelector('main > section:not([hidden])');
    let asked = false;
    new MutationObserver((_, observer) => {
      const waits = list.querySelector('[inert]'); // the old rows, until the new ones are here
      asked ||= waits;
      if (!asked || waits) return;
      observer.disconnect();
      requestAnimationFrame(() => setTimeout(done));
    }).observe(list, { attributeFilter: ['inert'], subtree: true });
  })`);
  await page.waitForTimeout(800); // waits, because the app ignores a second tap within 800 ms
  const before = await busyMs(devTools);
  await page.touchscreen.tap(x + 10, y + 10);
  await painted;
  return (await busyMs(devTools)) - before;
}

async function busyByHand(page: Page, devTools: CDPSession, condition: string): Promise<number> {
  const before = await busyMs(devTools);
  await page.evaluate(async (text) => {
    await window.byHand.filterDomains(text, { ymhz: '' });
    await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
  }, condition);
  return (await busyMs(devTools)) - before;
}

/** The CPU time that the page has used so far, in milliseconds. */
async function busyMs(devTools: CDPSession): Promise<number> {
  const { metrics } = await devTools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
}

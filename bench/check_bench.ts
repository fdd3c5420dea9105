import type { Browser } from 'playwright-core';
import { startUsedApp } from '../tests/used_app';
import type { Result } from './measure';

/**
 * Measures a page that checks many domains, with one request for each domain. The CPU is slowed down to a quarter of
 * its speed, like a phone. The time per domain must not depend on the number of domains.
 */
export default async function checks(): Promise<readonly Result[]> {
  const { app, browser, stop } = await startUsedApp({ built: true });
  const { world } = app.sandbox;
  const domains = world.domainsOf(world.trader).map(({ name }) => name);
  const few = await busyPerLine(browser, app.url, domains.slice(0, 1000));
  const many = await busyPerLine(browser, app.url, domains.slice(0, 2000));
  await stop();
  return [
    { name: 'a check of 1,000 domains: each', value: few, unit: 'ms' },
    { name: 'a check of 2,000 domains: each', value: many, unit: 'ms' },
    { name: '  2,000 domains / 1,000 domains', value: many / few, unit: 'times', aim: 1.2 },
  ];
}

/** The average CPU time that the page uses to check one domain, in milliseconds. */
async function busyPerLine(browser: Browser, url: string, domains: readonly string[]): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(url);
  await page.locator('[aria-roledescription=carousel] img').first().waitFor();
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const busy = async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  const before = await busy();
  await page.evaluate((data) => {
    location.hash = `#/app/user/domain/auction/release/detection/result?data=${data}`;
  }, domains.join());
  await page.getByText('复制成功域名').waitFor({ timeout: 600_000 });
  const used = (await busy()) - before;
  await page.close();
  return used / domains.length;
}

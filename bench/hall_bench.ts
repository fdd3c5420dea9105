/*
 * Opens the auction hall in one page and takes its average frame time twice there, first in
 * silence and then while a timer pushes messages through the sandbox. The ratio of the two shows
 * how much the messages slow down the drawing.
 */
import type { Page } from 'playwright-core';
import { startUsedApp } from '../tests/used_app';
import type { Result } from './measure';

const SLOWER = 4;
const MESSAGES_A_MINUTE = 500;
const WATCHED_MS = 10_000;

/**
 * Measures the frame time of the auction hall on a slow phone: once while many messages arrive, and once while none
 * arrive.
 */
export default async function hall(): Promise<readonly Result[]> {
  const { app, browser, stop } = await startUsedApp({ built: true });
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${app.url}#/app/user/rankingList`);
  await page.getByText('出价域名').nth(4).waitFor({ timeout: 60_000 });
  // The throttling starts only now, so it doesn't slow down the loading of the hall.
  await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: SLOWER });

  const quiet = await frameOf(page);
  let said = 0;
  // One message every 60,000 / 500 = 120 ms, so about 83 of them during the 10 seconds.
  const talk = setInterval(() => {
    const uid = String(++said % 50);
    const nr = { nr: `第${said}句话`, ym: '', qian: '' };
    app.sandbox.world.push('send_all', { uid, mc: uid, debiao: 0, nr });
  }, 60_000 / MESSAGES_A_MINUTE);
  const loud = await frameOf(page);
  clearInterval(talk);
  await stop();
  return [
    { name: `hall with ${MESSAGES_A_MINUTE} messages a minute: a frame`, value: loud, unit: 'ms' },
    { name: '  with none', value: quiet, unit: 'ms' },
    { name: '  500 messages / none', value: loud / quiet, unit: 'times', aim: 1.5 },
  ];
}

/** The average time between two frames, in milliseconds. */
const frameOf = (page: Page): Promise<number> =>
  page.evaluate(async (ms) => {
    const start = performance.now();
    let [now, frames] = [start, 0];
    // The callback's timestamp uses the same clock as `performance.now()`. For example, 600 frames
    // in 10,000 ms give 16.7 ms.
    for (; now - start < ms; frames++) now = await new Promise<number>(requestAnimationFrame);
    return (now - start) / frames;
  }, WATCHED_MS);

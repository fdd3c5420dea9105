import type { Browser, Page } from 'playwright-core';
import { codeLoaded, startUsedApp } from '../tests/used_app';
import type { Result } from './measure';
import { openByHand } from './open_by_hand';

const SLOWER = 4;
const ROUNDS = 7;

/**
 * Measures how long the home page takes to show its data on a slow phone. Compares it with a hand-written page that
 * sends the same requests.
 */
export default async function home(): Promise<readonly Result[]> {
  const { app, browser, stop } = await startUsedApp({ built: true });
  let [own, plain, code, page] = [Infinity, Infinity, 0, ''];
  // Measures the two pages alternately and takes the shortest times, because other programs may slow down some of the
  // runs.
  for (let round = 0; round < ROUNDS; round++) {
    const opened = await openApp(browser, app.url);
    own = Math.min(own, opened.ms);
    ({ code, page } = opened);
    plain = Math.min(plain, await openHomeByHand(browser, app.url, page));
  }
  await stop();
  return [
    { name: 'code loaded before home is there', value: code / 1024, unit: 'KB gzip', aim: 100 },
    { name: 'home with its data', value: own, unit: 'ms' },
    { name: '  written by hand', value: plain, unit: 'ms' },
    { name: '  app / by hand', value: own / plain, unit: 'times', aim: 1.5 },
  ];
}

declare global {
  interface Window {
    /** The times at which the first two `section` elements were created. */
    layers: number[];
    /** Resolves to the time at which all data of the home page was painted. */
    painted: Promise<number>;
  }
}

/** Runs in every page before the page's own code. */
function watch(): void {
  window.layers = [];
  const create = document.createElementNS.bind(document) as (...args: unknown[]) => Element;
  document.createElementNS = ((...args: unknown[]) => {
    if (args[1] === 'section' && window.layers.length < 2) window.layers.push(performance.now());
    return create(...args);
  }) as typeof document.createElementNS;

  const count = (items: string) => document.querySelectorAll(`${items}:not([hidden] *)`).length;
  const isThere = () =>
    count('nav button > * > img') === 7 &&
    count('section time') === 2 &&
    count('[aria-roledescription=carousel] img') === 2 &&
    document.querySelector('strong')?.textContent === '******' &&
    document.querySelector('[data-expanded] b')?.textContent !== '-';
  window.painted = new Promise((done) => {
    const observer = new MutationObserver(() => {
      if (!isThere()) return;
      observer.disconnect();
      const channel = new MessageChannel();
      channel.port1.onmessage = () => done(performance.now());
      requestAnimationFrame(() => channel.port2.postMessage(0));
    });
    observer.observe(document, { childList: true, subtree: true, characterData: true });
  });
}

async function slowPage(browser: Browser): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.addInitScript(watch);
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  return page;
}

async function openApp(browser: Browser, url: string) {
  const page = await slowPage(browser);
  await page.goto(url);
  const painted = await page.evaluate(() => window.painted);
  // The first `section` is the splash screen, the second one is the main page.
  const ms = painted - (await page.evaluate(() => window.layers[1]!));
  const code = await codeLoaded(page, painted);
  const html = await page.evaluate(withoutData);
  await page.close();
  return { ms, code, page: html };
}

/** Returns the HTML of the page without the data from the server. Each list keeps one hidden item as a template. */
function withoutData(): string {
  const styles = [...document.querySelectorAll('link[rel=stylesheet]')].map((link) => link.outerHTML);
  const main = document.querySelector('main')!.cloneNode(true) as HTMLElement;
  for (const list of ['nav:has(img)', 'div:has(> * > time)', '[aria-roledescription=carousel] > div']) {
    const [model, ...others] = main.querySelector(list)!.children;
    (model as HTMLElement).hidden = true;
    for (const item of others) if (item.querySelector('img, time')) item.remove();
  }
  for (const text of main.querySelectorAll('strong, [data-expanded] b')) text.textContent = '-';
  return styles.join('') + main.outerHTML;
}

async function openHomeByHand(browser: Browser, url: string, html: string): Promise<number> {
  const page = await slowPage(browser);
  const [styles, main] = html.split(/(?=<main)/);
  await openByHand(page, url, styles!);
  const ms = await page.evaluate(async (own) => {
    const begun = performance.now();
    window.byHand.showHome(own);
    return (await window.painted) - begun;
  }, main!);
  await page.close();
  return ms;
}

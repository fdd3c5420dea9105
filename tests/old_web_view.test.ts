import type { Browser, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Fault } from '../sandbox/faults';
import { addressIn, appAndBrowser, openPhonePage, settle } from './browser';

// `old_web_views/` lets the app run in web views before Chromium 111. Here, the current Chromium pretends to be one.

/** The CSS features that are missing before Chromium 111, and before Chromium 79. */
const BEFORE_111 = 'color-mix';
const BEFORE_79 = 'color-mix|min\\(|revert';

const running = appAndBrowser();

/** Runs in the page before the app. Takes away what old web views lack, so that the app has to bring it. */
function forget(unknown: string): void {
  const { supports } = CSS;
  CSS.supports = (...rule: readonly string[]) =>
    !new RegExp(unknown).test(rule.join()) && Reflect.apply(supports, CSS, rule);
  // Ignores the second argument of `Error`, which contains the cause.
  window.Error = new Proxy(Error, {
    construct: (own, [message], type) => Reflect.construct(own, [message], type) as object,
  });
  const newer: readonly (readonly [owner: object, ...names: readonly string[]])[] = [
    [Array.prototype, 'at', 'findLast', 'toReversed', 'toSorted'],
    [String.prototype, 'at', 'replaceAll', 'toWellFormed'],
    [Object, 'hasOwn'],
    [Promise, 'allSettled'],
    [URL, 'canParse'],
    [Blob.prototype, 'arrayBuffer', 'text'],
    [crypto, 'randomUUID'],
    [Crypto.prototype, 'randomUUID'],
    [AbortSignal, 'timeout'],
    [AbortSignal.prototype, 'throwIfAborted'],
    [HTMLElement.prototype, 'inert'],
    [window, 'navigation'],
  ];
  for (const [owner, ...names] of newer) for (const name of names) Reflect.deleteProperty(owner, name);
}

async function openOldPage(browser: Browser, unknown = BEFORE_111): Promise<Page> {
  const page = await openPhonePage(browser);
  await page.addInitScript(forget, unknown);
  return page;
}

/** Before version 79, Chromium also ignores `min` without `var`, and the `gap` of a flexbox. */
async function openOldestPage(browser: Browser): Promise<Page> {
  const page = await openOldPage(browser, BEFORE_79);
  await page.route('**/*.old.css', async (route) => {
    const response = await route.fetch();
    const css = (await response.text())
      .replace(/[\w-]+:(?![^;}]*var\()[^;}]*\b(?:min|max|clamp)\([^;}]*/g, '')
      .replace(/([^{}]+)\{[^{}]*display:(?:inline-)?flex[^{}]*\}/g, '$&$1{gap:0!important}');
    const rows = `[style*='flex-direction'],[style*='flex-flow']{gap:0!important}`;
    await route.fulfill({ response, body: css + rows });
  });
  return page;
}

const layer = (page: Page) => page.locator('main > section:not([hidden])').last();

/** Returns the place of each text and control on the top layer. */
const places = (page: Page): Promise<readonly string[]> =>
  layer(page).evaluate((top) =>
    [
      ...top.querySelectorAll(
        'button, input, textarea, header, footer, article, h1, h2, h3, b, span, p, svg',
      ),
    ].map((part) => {
      const { x, y, width, height } = part.getBoundingClientRect();
      const text = part.children.length > 0 ? '' : part.textContent;
      return [part.localName, text, ...[x, y, width, height].map(Math.round)].join(' ');
    }),
  );

const PAGES = [
  '/app/user/domain/my_domains',
  '/app/user/domain/renew_domain?data=a.cn',
  '/app/user/account/recharge',
  '/app/user/setting/safe_center',
  '/app/domain/price',
];

test('in an old web view, each part of a page has its usual place', async () => {
  const { app, browser } = running;
  const found: Record<string, readonly string[]>[] = [];
  for (const open of [openPhonePage, openOldPage]) {
    const page = await open(browser);
    await page.goto(app.url);
    await page.getByText('我的域名').first().waitFor();
    const own: Record<string, readonly string[]> = {};
    for (const address of PAGES) {
      await page.evaluate((hash) => (location.hash = hash), `#${address}`);
      await expect.poll(() => addressIn(page)).toContain(address);
      await expect.poll(async () => (await places(page)).length).toBeGreaterThan(20);
      await expect.poll(() => layer(page).locator('[role=status], [aria-busy=true]').count()).toBe(0);
      await settle(page);
      own[address] = await places(page);
    }
    found.push(own);
    await page.close();
  }
  expect(found[1]).toEqual(found[0]);
});

test('in an old web view, the user can renew a domain', async () => {
  const { app, browser } = running;
  app.sandbox.world.add({ name: 'old.com' });
  const page = await openOldestPage(browser);
  await page.goto(`${app.url}#/app/user/domain/renew_domain?data=old.com`);
  await layer(page).getByRole('button', { name: '确认', exact: true }).tap();
  await layer(page).getByRole('checkbox', { name: '全选' }).tap();
  await layer(page).getByRole('button', { name: '提交' }).tap();
  const dialog = page.locator('[data-kind=dialog]');
  const { x, width } = (await dialog.getByRole('dialog').boundingBox())!;
  expect([x, width]).toEqual([40, 310]);
  await dialog.getByRole('button', { name: '确定', exact: true }).tap();
  await layer(page).getByText('域名续费结果').waitFor();
  await expect.poll(() => app.sandbox.formsOf('user_ym/xufei_add').length).toBe(1);
});

/** Returns the names of the controls on the top layer that a tap on their middle or on an edge doesn't hit. */
const missed = (page: Page): Promise<readonly string[]> =>
  layer(page).evaluate((screen) =>
    [...screen.querySelectorAll('button, input, textarea')]
      .filter((control) => {
        const { left, right, top, bottom, width, height } = control.getBoundingClientRect();
        const [x, y] = [left + width / 2, top + height / 2];
        const points = [
          [x, y],
          [left + 2, y],
          [right - 2, y],
          [x, top + 2],
          [x, bottom - 2],
        ] as const;
        return width > 0 && !points.every((point) => control.contains(document.elementFromPoint(...point)));
      })
      .map((control) => control.ariaLabel ?? control.textContent),
  );

test.each(['/app/domain/advanced_filter?type=4', '/app/user/setting/verify_change'])(
  'in an old web view, a tap on a control of %s hits no neighbour',
  async (address) => {
    const { app, browser } = running;
    const page = await openOldestPage(browser);
    await page.setViewportSize({ width: 360, height: 3000 }); // so high that nothing scrolls
    await page.goto(`${app.url}#${address}`);
    await expect.poll(() => layer(page).getByRole('button').count()).toBeGreaterThan(5);
    await settle(page);
    expect(await missed(page)).toEqual([]);
  },
);

test.each([
  ['a value before an arrow', '/app/user/domain/renew_domain', '导入分组域名'],
  ['the second column of amounts', '/app/user/account/settlement_list', '待结算'],
])('in an old web view, %s has its usual place', async (_, address, text) => {
  const { app, browser } = running;
  const lefts: number[] = [];
  for (const open of [openPhonePage, openOldestPage]) {
    const page = await open(browser);
    await page.goto(`${app.url}#${address}`);
    const part = layer(page).getByText(text).first();
    await part.waitFor();
    await settle(page);
    lefts.push((await part.boundingBox())!.x);
    await page.close(); // the app runs in only one window
  }
  expect(Math.abs(lefts[1]! - lefts[0]!)).toBeLessThan(10);
});

test('in an old web view, a search for free names says that the connection was lost', async () => {
  const { app, browser } = running;
  app.sandbox.injectFaults('reg/cha', ...Array<Fault>(200).fill({ loseReply: true }));
  const page = await openOldPage(browser);
  await page.goto(`${app.url}#/app/user/domain/query?data=sunshine`);
  await layer(page).getByText('网络连接失败').first().waitFor();
});

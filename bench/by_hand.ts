import { getAccountOverview, getAccountSummary, getSignInState } from '#/api/account/account';
import { getBanners, getMenus, getNotices } from '#/api/home';
import { getUnreadServiceMessages } from '#/api/messages/site_messages';
import { getMyDomains } from '#/api/portfolio/domains';
import { getAdvertisingCertificate, getAgreements, getNewestVersion } from '#/api/start';
import type { JsonObject } from '#/base/record';
import { loadSettings } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { type RequestUi, startClient } from '#/network/client';
import { deskHost } from '#/platform/desk';
import { host, setHost } from '#/platform/host';
import { appState, preferences } from '#/storage';

/** Prepares the host, the settings and the HTTP client, as the app does before its main page opens. */
export async function prepare(): Promise<void> {
  const ignore = () => undefined;
  setHost(await deskHost(ignore, ignore));
  loadSettings(await host.settings());
  await preferences.open();
  await appState.setAppMode('normal');
  const nothing = () => () => undefined;
  startClient(new Proxy({} as RequestUi, { get: () => nothing }));
}

/** Sends the requests of the home page, and writes each reply into the page as soon as it arrives. */
export function showHome(page: string): void {
  document.body.innerHTML = page;
  const write = (selector: string, text: string | number) => {
    document.querySelector(selector)!.textContent = String(text);
  };
  void getNotices().then(({ rows }) =>
    fill('div:has(> * > time)', rows.slice(0, 2), (line, { bt, sj }) => {
      line.querySelector('span')!.textContent = bt;
      line.querySelector('time')!.textContent = sj;
    }),
  );
  void getBanners().then(({ data }) =>
    fill('[aria-roledescription=carousel] > div', data, (banner, { imgurl }) => {
      banner.querySelector('img')!.src = imgurl;
    }),
  );
  void getMenus().then(({ data }) => {
    const entries = data.flatMap((section) => section.data).filter(({ isPrefs }) => isPrefs);
    fill('nav:has(img)', entries, (button, { name, icon }) => {
      button.querySelector('span')!.textContent = name;
      button.querySelector('img')!.src = `${webLink('homeMenuPath')}/${icon}`;
    });
  });
  void getAccountOverview().then(({ ymsl }) => {
    const counts = [ymsl?.wdym, ymsl?.ydz, ymsl?.jjz, ymsl?.jjdq, ymsl?.dfk, ymsl?.csz];
    counts.forEach((count, at) => write(`[data-expanded] > button:nth-of-type(${at + 1}) > b`, count ?? '-'));
  });
  void getAccountSummary().then(() => write('strong', '******'));
  void Promise.all([
    getSignInState(),
    getUnreadServiceMessages(),
    getNewestVersion(),
    getAgreements(),
    getAdvertisingCertificate(),
  ]);
}

/**
 * Removes a condition from the search, and loads the domains that match the others. Dims the visible rows until then,
 * and draws the new ones in their place.
 */
export async function filterDomains(condition: string, filter: JsonObject): Promise<void> {
  const list = document.querySelector<HTMLElement>('div:has(> div > div > div > [data-chosen])')!;
  list.inert = true;
  for (const button of document.querySelectorAll('button'))
    if (button.textContent === condition) button.remove();
  const { rows } = await getMyDomains({ page: 1, limit: 50 }, { tab: {}, filter });
  for (const [i, row] of document.querySelectorAll('[data-chosen]').entries()) {
    const { ym, dqsj } = rows[i]!;
    const dot = ym.indexOf('.');
    const item = row.cloneNode(true) as HTMLElement;
    const name = item.querySelector('b')!;
    name.firstElementChild!.textContent = ym.slice(0, dot);
    name.lastElementChild!.textContent = ym.slice(dot);
    name.parentElement!.nextElementSibling!.textContent = dqsj;
    row.replaceWith(item);
  }
  list.inert = false;
}

/** Replaces the first item of a list with one copy of it for each row. */
function fill<Row>(part: string, rows: readonly Row[], write: (item: Element, row: Row) => void): void {
  const model = document.querySelector(part)!.firstElementChild!;
  const items = rows.map((row) => {
    const item = model.cloneNode(true) as HTMLElement;
    item.hidden = false;
    write(item, row);
    return item;
  });
  model.replaceWith(...items);
}

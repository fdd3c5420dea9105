import { expect, test, vi } from 'vitest';
import { Listing } from '#/api/market/listings';
import { listingsBought } from '#/base/topics';
import { setGuard, stack } from '#/navigation';
import { OperateResultItem } from '#/pages/portfolio/operate_result_logic';
import type { OperateResultParams } from '#/pages/portfolio/params';
import { operateResult } from '#/pages/portfolio/routes';
import { requestUi } from '#/services/network_ui';
import { user } from '#/services/user';
import { preferences, storedPurchaseList } from '#/storage';
import type { Sandbox } from '../../../sandbox/sandbox';
import { openSignedInDevice, signIn } from '../../../tests/device';
import { PAGE } from '../../../tests/open_page';
import { rememberSignIn } from '../../../tests/remember_sign_in';
import { buyListings } from './buying';

/** Puts `count` listings of other sellers on the user's purchase list, and gives the user enough money to buy them. */
async function putAside(sandbox: Sandbox, count: number) {
  await rememberSignIn(sandbox);
  const { world } = sandbox;
  world.trader.balance = 1e10;
  const listings = [...world.listings.values()].filter(({ seller }) => seller !== world.trader.uid);
  const items = listings.slice(0, count).map(({ id, domain, seller, price }) => {
    world.add({ name: domain, owner: seller });
    return { id: String(id), ym: domain, qian: String(price) };
  });
  for (const { id, ym } of items) await storedPurchaseList.add({ id: Number(id), ym });
  return items;
}

/** Resolves with the arguments of the result page when it opens. */
function resultPage(): Promise<OperateResultParams> {
  return new Promise((opened) => {
    const page = (args: OperateResultParams) => {
      opened(args);
      return () => null;
    };
    vi.spyOn(operateResult, 'load').mockResolvedValue({ default: page });
  });
}

test('each of 25 purchases is sent once and has an outcome, even if its reply is lost', async () => {
  const { sandbox } = await openSignedInDevice();
  const left = new AbortController();
  try {
    const items = await putAside(sandbox, 25);
    const price = items[0]!.qian;
    items[0]!.qian = '1';
    const news: string[] = [];
    listingsBought.subscribe((ids) => news.push(...ids), left.signal);
    sandbox.injectFaults(
      'ykj/buy',
      {},
      {},
      { refuse: '系统繁忙' },
      { loseReply: true },
      { body: '{"code":1}' },
    );

    const result = resultPage();
    await buyListings(PAGE, items);
    const { list, unknown = [] } = await result;
    const bought = list.filter(({ code }) => code === 1);
    expect([bought.length, list.length, unknown.length]).toEqual([22, 24, 1]);
    expect(new Set([...list, ...unknown].map(({ ym }) => ym))).toEqual(new Set(items.map(({ ym }) => ym)));
    expect(await storedPurchaseList.getList(Listing)).toHaveLength(3);
    expect(news).toHaveLength(22);
    expect(sandbox.formsOf('ykj/buy')).toHaveLength(25);

    // The server has refused this purchase because the price has changed. The result contains the new price, and
    // everything else that is needed to buy the listing at this price.
    const dearer = list.find(({ ty }) => ty === '1')!;
    expect(dearer).toMatchObject({ ...items[0], qian: price });
    await new OperateResultItem(PAGE, 0, dearer, false).buy();
    await expect.poll(() => storedPurchaseList.getList(Listing)).toHaveLength(2);
  } finally {
    left.abort();
    stack.close(() => true);
    sandbox.stop();
  }
});

test('if the session ends during a purchase, only the bought listings leave the purchase list', async () => {
  const { sandbox } = await openSignedInDevice({
    onSessionExpired: (request) => requestUi.onSessionExpired(request),
  });
  setGuard({ hasConsent: () => true, isSignedIn: () => user.isSignedIn, showPrivacyDialog: () => undefined });
  try {
    user.isSignedIn = true;
    const items = await putAside(sandbox, 40);
    const first = sandbox.holdReply('ykj/buy');
    const result = resultPage();
    const buying = buyListings(PAGE, items);
    await first.done;
    sandbox.endSessions();
    first.release();
    await buying;

    const { list } = await result;
    const bought = list.filter(({ code }) => code === 1);
    expect([user.isSignedIn, list.length]).toEqual([false, 40]);
    expect(bought.length).toBeGreaterThan(0);
    await preferences.setBool('is_login', true);
    expect(await storedPurchaseList.getList(Listing)).toHaveLength(40 - bought.length);
  } finally {
    stack.close(() => true);
    sandbox.stop();
  }
});

test('if the user signs in again while the app checks the account protection, the purchase is cancelled', async () => {
  const { sandbox } = await openSignedInDevice();
  try {
    const items = await putAside(sandbox, 2);
    const asked = sandbox.holdReply('main/if_mmbh');
    const buying = buyListings(PAGE, items);
    await asked.done;
    await signIn();
    asked.release();
    await expect(buying).rejects.toThrow('本次操作未提交');
    expect(sandbox.formsOf('ykj/buy')).toEqual([]);
  } finally {
    sandbox.stop();
  }
});

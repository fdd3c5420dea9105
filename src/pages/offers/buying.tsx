import { buyListing, withPrice } from '#/api/market/buying';
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, type PageScope, whileOpen } from '#/navigation';
import { operateResult } from '#/pages/portfolio/routes';
import { purchaseList } from '#/services/purchase_list';
import { requireUnprotected } from '#/services/require_unprotected';
import { resultParams } from '#/services/send_lines';
import { tradeTerms } from '#/services/trade_terms';
import { BatchRun, perItem } from '#/state';
import { storedPurchaseList } from '#/storage';
import { askConsent, Consent, Highlight, withBatchProgress } from '#/ui';

// --- Confirmation ---

/**
 * Warns the user that a purchase can't be undone. Returns whether they have agreed to the terms and confirmed. A page
 * can pass its own `consent`, so that the checkbox stays checked the next time.
 */
export const confirmPurchase = (title: string, consent = new Consent(tradeTerms)): Promise<boolean> =>
  askConsent(
    <Highlight
      text={t(
        '注意：域名购买后系统会自动把域名转移给您，无需卖家再次确认，请务必购买前，再次确认各类信息，一旦买了无法反悔，请慎重操作！',
      )}
      marks={[{ text: t('注意：'), tone: 'error' }]}
      tone="subtitle"
    />,
    { title, of: consent, and: t('与') },
  );

/** Like `confirmPurchase`, but for several domains. */
export const confirmPurchases = (): Promise<boolean> => confirmPurchase(t('您确定要批量购买这些域名吗？'));

// --- Purchase ---

/** A listing, and the price `qian` that the user has agreed to. */
interface ListingPurchase {
  readonly id: string;
  readonly ym: string;
  readonly qian: string;
}

/**
 * Buys the listings, with one request for each, and shows the results. If the page closes before the first request,
 * nothing is bought.
 */
export async function buyListings(page: PageScope, items: readonly ListingPurchase[]): Promise<void> {
  const buyer = await storedPurchaseList.currentUid();
  await requireUnprotected(page);
  const run = new BatchRun<ListingPurchase, ServerAnswer>({
    items,
    send: perItem(async ({ id, qian }, options) =>
      withPrice(await buyListing.with(options)(id, qian, 0), id),
    ),
    isSuccess: ({ code }) => code === 1,
    concurrency: 25,
    signal: page.closeSignal,
    idempotentCall: buyListing,
    keepAlive: true,
    changes: [myDomainsChanged],
  });
  try {
    await withBatchProgress(t('批量购买中...'), run);
  } finally {
    await purchaseList.bought(buyer, ...run.succeeded.map(({ item, result }) => result?.id || item.id));
    if (!run.isUnsent)
      void whileOpen(page, open)(operateResult, {
        type: 'fixedPrice',
        ...resultParams(run, (item) => item),
      });
  }
}

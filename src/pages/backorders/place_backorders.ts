import { placeBackorder } from '#/api/backorders/orders';
import { matchAnswers, type ServerAnswer } from '#/api/replies';
import { NoResponse } from '#/base/failure';
import { t } from '#/base/i18n';
import { backordersChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { open, type PageScope, whileOpen } from '#/navigation';
import { resultParams } from '#/services/send_lines';
import { BatchRun } from '#/state';
import { toast, withBatchProgress } from '#/ui';
import { operateResult } from '../portfolio/routes';
import type { DraftBackorder } from './params';

/** The terms that the user has to accept before an order. A `Consent` shows them beside its checkbox. */
export const backorderTerms = () => [
  { text: t('《域名预订抢注服务协议》'), url: webLink('domainReserveRushServiceProtocolLink') },
];

type Order = Pick<DraftBackorder, 'domain' | 'channelId' | 'remark' | 'groupId' | 'budget'>;

interface PlacingOptions {
  /** The progress message until the first request has ended. */
  readonly text: string;
  /**
   * How many domains are ordered with one request. By default 1. All orders in one request must have the same channel,
   * remark, group and budget.
   */
  readonly batchSize?: number;
}

/**
 * Places orders and shows their results. If a request fails, the remaining orders aren't sent. The results of the
 * earlier orders are still shown, because their deposits are already paid.
 */
export async function placeBackorders(
  page: PageScope,
  orders: readonly Order[],
  { text, batchSize }: PlacingOptions,
): Promise<void> {
  const run = new BatchRun<Order, ServerAnswer>({
    items: orders,
    batchSize,
    send: async (sent, options) => {
      const domains = sent.map(({ domain }) => domain);
      const { groupId: fenzu, remark, channelId, budget } = sent[0]!;
      const terms = { fenzu, remark, channelId, budget };
      return matchAnswers(domains, await placeBackorder.with(options)(domains, terms));
    },
    stopAtFailure: 'request',
    signal: page.closeSignal,
    idempotentCall: placeBackorder,
    keepAlive: true,
    changes: [backordersChanged],
  });
  await withBatchProgress(text, run);
  const failure = run.outcomes.find((outcome) => outcome.failure)?.failure;
  // If no reply came, the deposits may have been paid. So the toast must not ask the user to order again.
  if (failure) toast(failure instanceof NoResponse ? failure.message : t('预订失败，请稍后重试！'));
  if (run.hasResults)
    await whileOpen(page, open)(operateResult, {
      type: 'advance',
      ...resultParams(run, ({ domain: ym }) => ({ ym })),
    });
}

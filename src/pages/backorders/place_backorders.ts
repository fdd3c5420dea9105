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

/** The terms by which domains are ordered, for a `Consent`. */
export const backorderTerms = () => [
  { text: t('《域名预订抢注服务协议》'), url: webLink('domainReserveRushServiceProtocolLink') },
];

type Order = Pick<DraftBackorder, 'domain' | 'channelId' | 'remark' | 'groupId' | 'budget'>;

interface PlacingOptions {
  /** Stands there until the first orders are placed. */
  readonly text: string;
  /** So many go in one request; they differ in nothing but their domains. */
  readonly batchSize?: number;
}

/**
 * Orders domains and shows what became of each. The deposit of an order is taken at once and nothing takes it back, so
 * after a failure those before it are told too; the rest isn't sent.
 */
export async function placeBackorders(
  page: PageScope,
  orders: readonly Order[],
  { text, batchSize }: PlacingOptions,
): Promise<void> {
  const run = new BatchRun<Order, ServerAnswer>({
    items: orders,
    batchSize,
    send: async (sent) => {
      const domains = sent.map(({ domain }) => domain);
      const { groupId: fenzu, remark, channelId, budget } = sent[0]!;
      return matchAnswers(domains, await placeBackorder(domains, { fenzu, remark, channelId, budget }));
    },
    stopAtFailure: 'request',
    signal: page.closeSignal,
    idempotentCall: placeBackorder,
    keepAlive: true,
    onFinished: () => backordersChanged.publish(),
  });
  await withBatchProgress(text, run);
  const failure = run.outcomes.find((outcome) => outcome.failure)?.failure;
  // Without an answer the deposits may be taken: nobody is told to order again.
  if (failure) toast(failure instanceof NoResponse ? failure.message : t('预订失败，请稍后重试！'));
  if (run.hasEffects)
    await whileOpen(page, open)(operateResult, {
      type: 'advance',
      ...resultParams(run, ({ domain: ym }) => ({ ym })),
    });
}

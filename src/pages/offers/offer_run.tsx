import type { ServerAnswer } from '#/api/replies';
import { myDomainsChanged, offersChanged } from '#/base/topics';
import { BatchRun, type IdempotentCall, type BatchOptions, perItem } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import { type Offer, offeredBy, type Side } from './offer_list';

/** Creates a batch that accepts, refuses or pays for offers, one after another. */
export const offerRun = <Own extends Offer>(
  order: IdempotentCall,
  items: readonly Own[],
  send: (offer: Own, options: BatchOptions, asked: ServerAnswer | undefined) => Promise<ServerAnswer>,
  signal: AbortSignal,
): BatchRun<Own, ServerAnswer> =>
  new BatchRun<Own, ServerAnswer>({
    items,
    send: perItem(send),
    signal,
    idempotentCall: order,
    keepAlive: true,
    changes: [myDomainsChanged],
    // The lists of offers reload even after a refusal, because they may be out of date.
    onFinished: () => offersChanged.publish(),
  });

interface OfferRunPageProps<Own extends Offer> {
  readonly title: string;
  readonly side: Side;
  readonly of: BatchRun<Own, ServerAnswer>;
}

export const OfferRunPage = <Own extends Offer>({ title, side, of: run }: OfferRunPageProps<Own>) => (
  <ResultPage
    title={title}
    of={run}
    totals="cells"
    row={(outcome, handlers) => (
      <OutcomeCard
        of={outcome}
        domain={outcome.item.ym}
        about={offeredBy(side, outcome.item)}
        charge={false}
        {...handlers}
      />
    )}
  />
);

import type { ServerAnswer } from '#/api/replies';
import { myDomainsChanged, offersChanged } from '#/base/topics';
import { BatchRun, each, type Ordering } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import { type Offer, offeredBy, type Side } from './offer_list';

/** Does something to offers, one after another. */
export const offerRun = <Own extends Offer>(
  order: Ordering,
  items: readonly Own[],
  send: (offer: Own, asked: ServerAnswer | undefined) => Promise<ServerAnswer>,
  until: AbortSignal,
): BatchRun<Own, ServerAnswer> =>
  new BatchRun<Own, ServerAnswer>({
    items,
    send: each(send),
    until,
    order,
    goesOn: true,
    report: () => {
      offersChanged.send();
      myDomainsChanged.send();
    },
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
    row={(outcome, taps) => (
      <OutcomeCard
        of={outcome}
        domain={outcome.item.ym}
        about={offeredBy(side, outcome.item)}
        charge={false}
        {...taps}
      />
    )}
  />
);

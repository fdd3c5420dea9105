import type { RespBase } from '#/api/replies';
import { batchLeft, NotifyDomainKanjiaEvent, NotifyMyDomainEvent } from '#/base/topics';
import { BatchRun, each } from '#/state';
import type { Offer } from './offer_list';

/**
 * Does something to offers, one after another. It goes on when its page is left, as `closed` says, and then nobody else
 * tells how it has ended.
 */
export const offerRun = <Own extends Offer>(
  items: readonly Own[],
  send: (offer: Own, asked: RespBase | undefined) => Promise<RespBase>,
  closed: AbortSignal,
): BatchRun<Own, RespBase> =>
  new BatchRun<Own, RespBase>({
    items,
    send: each(send),
    report: (run) => {
      NotifyDomainKanjiaEvent.send();
      NotifyMyDomainEvent.send();
      if (closed.aborted) batchLeft.send(run.progress());
    },
  });

import { app, data, json, link, nothing, whole } from '#/navigation';
import { soon } from '../start/routes';
import type { DBBatchBidPageParams, DBBatchIntrusionPageParams } from './params';

const params = () => import('./params');

// --- The account's bids ---

/** Begins with the tab of this number. */
export const myBidding = link('/app/user/domain_my_bidding', soon, data(whole));
export const myBiddingSearch = link(
  '/app/user/domain_bidding/my_bidding_search_result',
  soon,
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
export const bidDomainSetting = link(
  '/app/user/domain/bid_domain_setting',
  () => import('./bid_domain_setting_page'),
  nothing,
);

// --- Many auctions at once ---

export const dbBatchBid = app('/app/user/domain_bidding/batch_bid', soon<void, DBBatchBidPageParams>);
export const batchBidResult = app(
  '/app/user/domain_bidding/batch_bid/result',
  soon<void, DBBatchBidPageParams>,
);
/** Hands back true when something was sent. */
export const dbBatchIntrusion = app(
  '/app/user/domain_bidding/batch_intrusion',
  soon<boolean, DBBatchIntrusionPageParams>,
);
export const batchIntrusionResult = app(
  '/app/user/domain_bidding/batch_intrusion/result',
  soon<void, DBBatchIntrusionPageParams>,
);

// --- While the user is away ---

export const offlineBidSet = link('/app/user/domain_bidding/offline_bid/set', soon, nothing);
export const offlineBidCheck = link(
  '/app/user/domain_bidding/offline_bid/check',
  soon,
  data(json(params, 'OfflineBidSetPageParams')),
);

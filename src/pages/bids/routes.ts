import { app, data, json, link, nothing, whole } from '#/navigation';

const params = () => import('./params');

// --- The account's bids ---

/** Begins with the tab of this number. */
export const myBidding = link('/app/user/domain_my_bidding', () => import('./my_bidding_page'), data(whole));
export const myBiddingSearch = link(
  '/app/user/domain_bidding/my_bidding_search_result',
  () => import('./my_bidding_search_page'),
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
export const bidDomainSetting = link(
  '/app/user/domain/bid_domain_setting',
  () => import('./bid_domain_setting_page'),
  nothing,
);

// --- Many auctions at once ---

export const dbBatchBid = app('/app/user/domain_bidding/batch_bid', () => import('./batch_bid_page'));
export const batchBidResult = app(
  '/app/user/domain_bidding/batch_bid/result',
  () => import('./batch_bid_result_page'),
);
/** Hands back true when something was sent. */
export const dbBatchIntrusion = app(
  '/app/user/domain_bidding/batch_intrusion',
  () => import('./batch_intrusion_page'),
);
export const batchIntrusionResult = app(
  '/app/user/domain_bidding/batch_intrusion/result',
  () => import('./batch_intrusion_result_page'),
);

// --- While the user is away ---

export const offlineBidSet = link(
  '/app/user/domain_bidding/offline_bid/set',
  () => import('./offline_bid_set_page'),
  nothing,
);
export const offlineBidCheck = link(
  '/app/user/domain_bidding/offline_bid/check',
  () => import('./offline_bid_check_page'),
  data(json(params, 'OfflineBidSetPageParams')),
);

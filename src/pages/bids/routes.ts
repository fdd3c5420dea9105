import { app, data, json, link, nothing, whole } from '#/navigation';

const params = () => import('./params');

// --- The account's bids ---

/** Begins with the tab of this number. */
export const myBids = link('/app/user/domain_my_bidding', () => import('./my_bids_page'), data(whole));
export const myBidsSearch = link(
  '/app/user/domain_bidding/my_bidding_search_result',
  () => import('./my_bids_search_page'),
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
export const bidSettings = link(
  '/app/user/domain/bid_domain_setting',
  () => import('./bid_settings_page'),
  nothing,
);

// --- Many auctions at once ---

export const batchBid = app('/app/user/domain_bidding/batch_bid', () => import('./batch_bid_page'));
export const batchBidResult = app(
  '/app/user/domain_bidding/batch_bid/result',
  () => import('./batch_bid_result_page'),
);
export const batchLateBid = app(
  '/app/user/domain_bidding/batch_intrusion',
  () => import('./batch_late_bid_page'),
);
export const batchLateBidResult = app(
  '/app/user/domain_bidding/batch_intrusion/result',
  () => import('./batch_late_bid_result_page'),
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
  data(json(params, 'OfflineBidsParams')),
);

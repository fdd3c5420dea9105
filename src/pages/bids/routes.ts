/*
 * Connects the paths of the bid pages with their modules, which are imported when a route needs
 * them. Link routes also declare how their parameter is read: as a number, as a record or not at
 * all. Other pages navigate by passing these route objects, so a path is written in one place.
 */
import { dataParam, internalRoute, linkRoute, noParams, recordParam, wholeNumber } from '#/navigation';

/**
 * The record is looked up by its name, so 'OfflineBidsParams' below must match the export.
 */
const params = () => import('./params');

// --- The user's bids ---

/** The parameter is the index of the tab that opens first. */
export const myBids = linkRoute(
  '/app/user/domain_my_bidding',
  () => import('./my_bids_page'),
  dataParam(wholeNumber),
);
/**
 * The page takes its tab from the `status` in this record.
 */
export const myBidsSearch = linkRoute(
  '/app/user/domain_bidding/my_bidding_search_result',
  () => import('./my_bids_search_page'),
  recordParam(() => import('../search/params'), 'DomainSearchParams'),
);
export const bidSettings = linkRoute(
  '/app/user/domain/bid_domain_setting',
  () => import('./bid_settings_page'),
  noParams,
);

// --- Batch bids ---

export const batchBid = internalRoute('/app/user/domain_bidding/batch_bid', () => import('./batch_bid_page'));
export const batchBidResult = internalRoute(
  '/app/user/domain_bidding/batch_bid/result',
  () => import('./batch_bid_result_page'),
);
export const batchLateBid = internalRoute(
  '/app/user/domain_bidding/batch_intrusion',
  () => import('./batch_late_bid_page'),
);
export const batchLateBidResult = internalRoute(
  '/app/user/domain_bidding/batch_intrusion/result',
  () => import('./batch_late_bid_result_page'),
);

// --- Offline bids: the server bids while the user is away ---

export const offlineBidSet = linkRoute(
  '/app/user/domain_bidding/offline_bid/set',
  () => import('./offline_bid_set_page'),
  noParams,
);
export const offlineBidCheck = linkRoute(
  '/app/user/domain_bidding/offline_bid/check',
  () => import('./offline_bid_check_page'),
  recordParam(params, 'OfflineBidsParams'),
);

/*
 * Declares the addresses of the auction pages and what each one takes. Routes made with `link`
 * name a reader for their parameters, or `nothing`; those made with `app` just have a parameter
 * type. Each route here has `soon` as its target.
 */
import { app, data, json, link, nothing, text, whole } from '#/navigation';
import { soon } from '../unknown/routes';
import type { DBBatchBidPageParams, DBBatchIntrusionPageParams } from './params';

/**
 * Imported on demand, so this module doesn't load the parameter records itself. The import of the
 * types above is type-only and is erased, which keeps it that way.
 */
const params = () => import('./params');

export const rankingList = link('/app/user/rankingList', soon, nothing);
export const dbMainList = link('/app/domain_bidding/main_list', soon, nothing);
export const dbAllDomains = link(
  '/app/domain_bidding/all_domains',
  soon,
  data(json(() => import('#/base/filter_params'), 'DomainAllListPageParams')),
);
/** Begins with the tab of this number. */
export const myBidding = link('/app/user/domain_my_bidding', soon, data(whole));
export const myBiddingSearch = link(
  '/app/user/domain_bidding/my_bidding_search_result',
  soon,
  data(json(() => import('../domain/params'), 'DomainSearchParams')),
);
/** An auction by its id. */
export const biddingDetail = link('/app/domain_bidding/detail', soon, data(text));

export const offlineBidSet = link('/app/user/domain_bidding/offline_bid/set', soon, nothing);
export const offlineBidCheck = link(
  '/app/user/domain_bidding/offline_bid/check',
  soon,
  data(json(params, 'OfflineBidSetPageParams')),
);
export const dbBatchBid = link(
  '/app/user/domain_bidding/batch_bid',
  soon,
  data(json(params, 'DBBatchBidPageParams')),
);
/**
 * Takes the same parameters as `dbBatchBid`, but as a type argument and without a record that
 * reads them.
 */
export const batchBidResult = app(
  '/app/user/domain_bidding/batch_bid/result',
  soon<void, DBBatchBidPageParams>,
);
/** Hands back true when something was sent. */
export const dbBatchIntrusion = link(
  '/app/user/domain_bidding/batch_intrusion',
  soon<boolean>,
  data(json(params, 'DBBatchIntrusionPageParams')),
);
/**
 * As with the bidding result, the parameters have the type of the page for entering late.
 */
export const batchIntrusionResult = app(
  '/app/user/domain_bidding/batch_intrusion/result',
  soon<void, DBBatchIntrusionPageParams>,
);

import { dataParam, json, linkRoute, noParams, text } from '#/navigation';

export const auctionMarket = linkRoute(
  '/app/domain_bidding/main_list',
  () => import('./auction_market_page'),
  noParams,
);
export const allAuctions = linkRoute(
  '/app/domain_bidding/all_domains',
  () => import('./all_auctions_page'),
  dataParam(json(() => import('#/base/filter/filter_params'), 'MarketListParams')),
);
/** Takes the id of the auction, or its domain. */
export const auctionDetail = linkRoute(
  '/app/domain_bidding/detail',
  () => import('./auction_detail_page'),
  dataParam(text),
);
export const auctionHall = linkRoute('/app/user/rankingList', () => import('./auction_hall_page'), noParams);

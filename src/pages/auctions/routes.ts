import { data, json, link, nothing, text } from '#/navigation';

export const auctionMarket = link(
  '/app/domain_bidding/main_list',
  () => import('./auction_market_page'),
  nothing,
);
export const allAuctions = link(
  '/app/domain_bidding/all_domains',
  () => import('./all_auctions_page'),
  data(json(() => import('#/base/filter_params'), 'MarketListParams')),
);
/** An auction by its id, or by its domain. */
export const auctionDetail = link(
  '/app/domain_bidding/detail',
  () => import('./auction_detail_page'),
  data(text),
);
export const auctionHall = link('/app/user/rankingList', () => import('./auction_hall_page'), nothing);

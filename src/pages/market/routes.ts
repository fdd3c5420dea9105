import { app, args, data, json, keys, link, maybe, nothing, text } from '#/navigation';

const params = () => import('./params');

// --- The market ---

export const fixedPriceMarket = link(
  '/app/domain_price/main_list',
  () => import('./fixed_price_market_page'),
  nothing,
);
/** `type` is the number of the list: see `FilterType`. */
export const allListings = link(
  '/app/domain_price/all_domains',
  () => import('./all_listings_page'),
  keys({ type: maybe, data: json(() => import('#/base/filter_params'), 'MarketListParams') }),
);
/** A listing by its id; `kanjia` "1" begins with an offer of `kjqian`. */
export const listingDetail = link(
  '/app/domain_price/detail',
  () => import('./listing_detail_page'),
  keys({ data: text, kanjia: maybe, kjqian: maybe }),
);

// --- Buying ---

/** Begins with these domains, or with none. */
export const buyDomains = link(
  '/app/user/domain/buy',
  () => import('./buy_domains_page'),
  data(json(params, 'PurchaseParams', (names) => ({ list: names.split(','), key: 'ym' }))),
);
/** Only says what it is given: other programs of the registrar lead here after a purchase. */
export const purchaseOutcome = link(
  '/app/user/domain/buy_result',
  () => import('./purchase_outcome_page'),
  args(params, 'PurchaseOutcomeParams'),
);
export const purchaseListManage = link(
  '/app/user/domain_price/buy_list',
  () => import('./purchase_list_manage_page'),
  nothing,
);
export const buyPrecautions = link(
  '/app/user/domain_price/buy_precautions',
  () => import('./buy_precautions_page'),
  nothing,
);
export const buyConfirm = link(
  '/app/user/domain_price/buy_confirm',
  () => import('./buy_confirm_page'),
  data(json(params, 'PurchaseParams')),
);
export const buyResult = app('/app/user/domain_price/buy_result', () => import('./buy_result_page'));
export const myBought = link('/app/user/domain/my_bought', () => import('./my_bought_page'), nothing);

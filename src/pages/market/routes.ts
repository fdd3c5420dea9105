import {
  dataParam,
  internalRoute,
  json,
  linkRoute,
  namedParams,
  noParams,
  optionalText,
  recordParam,
  text,
} from '#/navigation';

const params = () => import('./params');

// --- The market ---

export const fixedPriceMarket = linkRoute(
  '/app/domain_price/main_list',
  () => import('./fixed_price_market_page'),
  noParams,
);
/** `type` is the kind of listings, as the number of a `FilterType`. */
export const allListings = linkRoute(
  '/app/domain_price/all_domains',
  () => import('./all_listings_page'),
  namedParams({
    type: optionalText,
    data: json(() => import('#/base/filter/filter_params'), 'MarketListParams'),
  }),
);
/**
 * `data` is the id of the listing. If `kanjia` is "1", the form for an offer opens too, and suggests the amount
 * `kjqian`.
 */
export const listingDetail = linkRoute(
  '/app/domain_price/detail',
  () => import('./listing_detail_page'),
  namedParams({ data: text, kanjia: optionalText, kjqian: optionalText }),
);

// --- Buying ---

/** A link can leave out the domains. The form is then empty. */
export const buyDomains = linkRoute(
  '/app/user/domain/buy',
  () => import('./buy_domains_page'),
  dataParam(json(params, 'PurchaseParams', (names) => ({ list: names.split(','), key: 'ym' }))),
);
/** Only shows the results in its arguments. Other programs of the registrar open this link after a purchase. */
export const purchaseOutcome = linkRoute(
  '/app/user/domain/buy_result',
  () => import('./purchase_outcome_page'),
  recordParam(params, 'PurchaseOutcomeParams'),
);
export const purchaseListManage = linkRoute(
  '/app/user/domain_price/buy_list',
  () => import('./purchase_list_manage_page'),
  noParams,
);
export const buyPrecautions = linkRoute(
  '/app/user/domain_price/buy_precautions',
  () => import('./buy_precautions_page'),
  noParams,
);
export const buyConfirm = linkRoute(
  '/app/user/domain_price/buy_confirm',
  () => import('./buy_confirm_page'),
  recordParam(params, 'PurchaseParams'),
);
export const buyResult = internalRoute(
  '/app/user/domain_price/buy_result',
  () => import('./buy_result_page'),
);
export const myBought = linkRoute('/app/user/domain/my_bought', () => import('./my_bought_page'), noParams);

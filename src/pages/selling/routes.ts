import {
  dataParam,
  domains,
  internalRoute,
  json,
  linkRoute,
  namedParams,
  oneOf,
  optionalText,
  outcomeRoute,
  text,
  wholeNumber,
} from '#/navigation';

// --- Putting on sale ---

/** `saleType` is "1" for a fixed price, "2" for a fixed price and a single possible buyer, and "3" for an auction. */
export const sellDomains = linkRoute(
  '/app/user/domain/publish_domain',
  () => import('./sell_domains_page'),
  namedParams({ data: domains, saleType: oneOf('1', '2', '3') }),
);
export const listingDrafts = internalRoute(
  '/app/user/domain_price/publish',
  () => import('./listing_drafts_page'),
);
/**
 * Edits a listing, and returns the changes of the user. Without a listing as the argument, the changes are for several
 * listings.
 */
export const listingEdit = internalRoute(
  '/app/user/domain_price/publish_ykj_edit',
  () => import('./listing_edit_page'),
);
export const listingResult = internalRoute(
  '/app/user/domain_price/publish_result',
  () => import('./listing_result_page'),
);

// --- Listings ---

/** `data` is the index of the tab that opens first. If `domains` is set, the page searches for these domains. */
export const myListings = linkRoute(
  '/app/user/domain_my_sale',
  () => import('./my_listings_page'),
  namedParams({ data: wholeNumber, domains: optionalText }),
);
/** Shows the listings of one tab that match a search or a filter. `data` is the index of the tab. */
export const myListingsSearch = linkRoute(
  '/app/user/domain_my_sale/search',
  () => import('./my_listings_search_page'),
  namedParams({
    data: wholeNumber,
    date: optionalText,
    keywords: optionalText,
    params: json(() => import('#/base/filter/filter_params'), 'MarketListParams'),
  }),
);
/** `id` is the id of the listing, and `ym` its domain. */
export const listingLog = linkRoute(
  '/app/user/domain_my_sale/log',
  () => import('./listing_log_page'),
  namedParams({ ym: text, id: text }),
);

// --- Updating listings ---

export const refreshDates = linkRoute(
  '/app/user/domain_price/batch_update_pub_date',
  () => import('./refresh_dates_page'),
  dataParam(domains),
);
export const refreshDatesConfirm = internalRoute(
  '/app/user/domain_price/batch_update_pub_date_next',
  () => import('./refresh_dates_confirm_page'),
);
export const refreshDatesResult = outcomeRoute(
  '/app/user/domain_price/batch_update_pub_date_result',
  () => import('./refresh_dates_result_page'),
);
export const refreshFacts = linkRoute(
  '/app/user/domain_price/batch_update_pub_field',
  () => import('./refresh_facts_page'),
  dataParam(domains),
);
export const refreshFactsConfirm = internalRoute(
  '/app/user/domain_price/batch_update_pub_field_next',
  () => import('./refresh_facts_confirm_page'),
);
export const refreshFactsResult = outcomeRoute(
  '/app/user/domain_price/batch_update_pub_field_result',
  () => import('./refresh_facts_result_page'),
);

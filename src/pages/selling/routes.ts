import { app, data, domains, json, keys, link, maybe, oneOf, outcome, text, whole } from '#/navigation';

// --- Putting on sale ---

/** "1" at a fixed price, "2" to one buyer alone, "3" by auction. */
export const sellDomains = link(
  '/app/user/domain/publish_domain',
  () => import('./sell_domains_page'),
  keys({ data: domains, saleType: oneOf('1', '2', '3') }),
);
export const listingDrafts = app('/app/user/domain_price/publish', () => import('./listing_drafts_page'));
/** Hands back what the user has set for this listing; without one, for many at once. */
export const listingEdit = app(
  '/app/user/domain_price/publish_ykj_edit',
  () => import('./listing_edit_page'),
);
export const listingResult = app(
  '/app/user/domain_price/publish_result',
  () => import('./listing_result_page'),
);

// --- Listings ---

/** Begins with the tab of this number, and searches for these domains. */
export const myListings = link(
  '/app/user/domain_my_sale',
  () => import('./my_listings_page'),
  keys({ data: whole, domains: maybe }),
);
/** Searches the tab `data` for words, or by a filter. */
export const myListingsSearch = link(
  '/app/user/domain_my_sale/search',
  () => import('./my_listings_search_page'),
  keys({
    data: whole,
    date: maybe,
    keywords: maybe,
    params: json(() => import('#/base/filter_params'), 'MarketListParams'),
  }),
);
/** What was done with the listing `id` of the domain `ym`. */
export const listingLog = link(
  '/app/user/domain_my_sale/log',
  () => import('./listing_log_page'),
  keys({ ym: text, id: text }),
);

// --- Making listings new again ---

export const refreshDates = link(
  '/app/user/domain_price/batch_update_pub_date',
  () => import('./refresh_dates_page'),
  data(domains),
);
export const refreshDatesConfirm = app(
  '/app/user/domain_price/batch_update_pub_date_next',
  () => import('./refresh_dates_confirm_page'),
);
export const refreshDatesResult = outcome(
  '/app/user/domain_price/batch_update_pub_date_result',
  () => import('./refresh_dates_result_page'),
);
export const refreshFacts = link(
  '/app/user/domain_price/batch_update_pub_field',
  () => import('./refresh_facts_page'),
  data(domains),
);
export const refreshFactsConfirm = app(
  '/app/user/domain_price/batch_update_pub_field_next',
  () => import('./refresh_facts_confirm_page'),
);
export const refreshFactsResult = outcome(
  '/app/user/domain_price/batch_update_pub_field_result',
  () => import('./refresh_facts_result_page'),
);

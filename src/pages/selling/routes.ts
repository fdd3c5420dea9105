import { app, data, domains, json, keys, link, maybe, oneOf, outcome, text, whole } from '#/navigation';

// --- Putting on sale ---

/** "1" at a fixed price, "2" to one buyer alone, "3" by auction. */
export const publishDomain = link(
  '/app/user/domain/publish_domain',
  () => import('./publish_domain_page'),
  keys({ data: domains, saleType: oneOf('1', '2', '3') }),
);
export const dpPublish = app('/app/user/domain_price/publish', () => import('./publish_page'));
/** Hands back what the user has set for this listing; without one, for many at once. */
export const publishYkjEdit = app(
  '/app/user/domain_price/publish_ykj_edit',
  () => import('./publish_edit_page'),
);
export const dpPublishResult = app(
  '/app/user/domain_price/publish_result',
  () => import('./publish_result_page'),
);

// --- Listings ---

/** Begins with the tab of this number, and searches for these domains. */
export const dpMySale = link(
  '/app/user/domain_my_sale',
  () => import('./my_sale_page'),
  keys({ data: whole, domains: maybe }),
);
/** Searches the tab `data` for words, or by a filter. */
export const dpMySaleSearch = link(
  '/app/user/domain_my_sale/search',
  () => import('./my_sale_search_page'),
  keys({
    data: whole,
    date: maybe,
    keywords: maybe,
    params: json(() => import('#/base/filter_params'), 'DomainAllListPageParams'),
  }),
);
/** What was done with the listing `id` of the domain `ym`. */
export const dpMySaleLog = link(
  '/app/user/domain_my_sale/log',
  () => import('./my_sale_log_page'),
  keys({ ym: text, id: text }),
);

// --- Making listings new again ---

export const batchUpdatePubDate = link(
  '/app/user/domain_price/batch_update_pub_date',
  () => import('./update_pub_date_page'),
  data(domains),
);
export const batchUpdatePubDateNext = app(
  '/app/user/domain_price/batch_update_pub_date_next',
  () => import('./update_pub_date_next_page'),
);
export const batchUpdatePubDateResult = outcome(
  '/app/user/domain_price/batch_update_pub_date_result',
  () => import('./update_pub_date_result_page'),
);
export const batchUpdatePubField = link(
  '/app/user/domain_price/batch_update_pub_field',
  () => import('./update_pub_field_page'),
  data(domains),
);
export const batchUpdatePubFieldNext = app(
  '/app/user/domain_price/batch_update_pub_field_next',
  () => import('./update_pub_field_next_page'),
);
export const batchUpdatePubFieldResult = outcome(
  '/app/user/domain_price/batch_update_pub_field_result',
  () => import('./update_pub_field_result_page'),
);

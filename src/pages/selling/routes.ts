import type { DomainSellCheckData } from '#/api/selling/publish';
import { app, data, domains, json, keys, link, maybe, oneOf, text, whole } from '#/navigation';
import { soon } from '../start/routes';
import type {
  BatchUpdatePubFieldNextPageParams,
  DPPublishResultPageParams,
  FixedPricePublishPageParams,
  PublishBatchEditResult,
  PublishYkjEditArgs,
  UpdatePubDateResultPageParams,
  YkjUpdatePublishDateNextPageParams,
} from './params';

// --- Putting on sale ---

/** "1" at a fixed price, "2" to one buyer alone, "3" by auction. */
export const publishDomain = link(
  '/app/user/domain/publish_domain',
  soon,
  keys({ data: domains, saleType: oneOf('1', '2', '3') }),
);
/** Hands back true when something was sent. */
export const dpPublish = app('/app/user/domain_price/publish', soon<boolean, FixedPricePublishPageParams>);
/** Hands back the changed listing, or with `batch` "1" what the user has set for many. */
export const publishYkjEdit = app(
  '/app/user/domain_price/publish_ykj_edit',
  soon<DomainSellCheckData | PublishBatchEditResult, PublishYkjEditArgs>,
);
export const dpPublishResult = app(
  '/app/user/domain_price/publish_result',
  soon<void, DPPublishResultPageParams>,
);

// --- Listings ---

/** Begins with the tab of this number, and searches for these domains. */
export const dpMySale = link('/app/user/domain_my_sale', soon, keys({ data: whole, domains: maybe }));
/** Searches the tab `data` for words, or by a filter. */
export const dpMySaleSearch = link(
  '/app/user/domain_my_sale/search',
  soon,
  keys({
    data: whole,
    date: maybe,
    keywords: maybe,
    params: json(() => import('#/base/filter_params'), 'DomainAllListPageParams'),
  }),
);
/** What was done with the listing `id` of the domain `ym`. */
export const dpMySaleLog = link('/app/user/domain_my_sale/log', soon, keys({ ym: text, id: text }));

// --- Making listings new again ---

export const batchUpdatePubDate = link('/app/user/domain_price/batch_update_pub_date', soon, data(domains));
export const batchUpdatePubDateNext = app(
  '/app/user/domain_price/batch_update_pub_date_next',
  soon<void, YkjUpdatePublishDateNextPageParams>,
);
export const batchUpdatePubDateResult = app(
  '/app/user/domain_price/batch_update_pub_date_result',
  soon<void, UpdatePubDateResultPageParams>,
);
export const batchUpdatePubField = link('/app/user/domain_price/batch_update_pub_field', soon, data(domains));
export const batchUpdatePubFieldNext = app(
  '/app/user/domain_price/batch_update_pub_field_next',
  soon<void, BatchUpdatePubFieldNextPageParams>,
);
export const batchUpdatePubFieldResult = app(
  '/app/user/domain_price/batch_update_pub_field_result',
  soon<void, UpdatePubDateResultPageParams>,
);

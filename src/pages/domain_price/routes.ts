/*
 * Declares the addresses of the fixed-price pages: market, buying, offers, selling and the
 * sellers' contest. Routes made with `link` describe how their parameters are read, as a single
 * value with `data` or as several named ones with `keys`. Result pages use `app` and just name a
 * type, since they take objects from inside the app. Each route has `soon` as its target, and its
 * type arguments say what a page hands back and what it takes.
 */
import type { DomainSellCheckData } from '#/api/user/publish';
import { app, data, domains, json, type Key, keys, link, maybe, nothing, text, whole } from '#/navigation';
import { soon } from '../unknown/routes';
import type {
  DPPublishResultPageParams,
  KanjiaRecvBatchResultPageParams,
  KanjiaSendBatchPayPageParams,
  PublishBatchEditResult,
  UpdatePubDateResultPageParams,
  YkjBuyResultPageParams,
} from './params';

/**
 * Loaded on demand. The string after it in `json(params, '...')` must be the name of a record that
 * this module exports.
 */
const params = () => import('./params');
/**
 * The filter record is shared with the auction routes, so a change to it affects the lists there
 * as well.
 */
const filter = () => import('#/base/filter_params');

// --- The market ---

export const dpMainList = link('/app/domain_price/main_list', soon, nothing);
/** `type` is the number of the list: see `FilterType`. */
export const dpAllDomains = link(
  '/app/domain_price/all_domains',
  soon,
  keys({ type: maybe, data: json(filter, 'DomainAllListPageParams') }),
);
/** A listing by its id; `kanjia` "1" begins with an offer of `kjqian`. */
export const dpDetail = link(
  '/app/domain_price/detail',
  soon,
  keys({ data: text, kanjia: maybe, kjqian: maybe }),
);
export const dpRankingList = link('/app/user/domain_price/dp_ranking_list', soon, nothing);

// --- Buying ---

export const dpBuyConfirm = link(
  '/app/user/domain_price/buy_confirm',
  soon,
  data(json(params, 'YkjBuyPageParams')),
);
export const dpBuyPrecautions = link('/app/user/domain_price/buy_precautions', soon, nothing);
export const dpBuyList = link('/app/user/domain_price/buy_list', soon, nothing);
/**
 * Takes whole listings, whereas the confirmation before it takes a list of texts and a key that
 * says what they are.
 */
export const dpBuyResult = app('/app/user/domain_price/buy_result', soon<void, YkjBuyResultPageParams>);

// --- Offers ---

export const kanjiaSubmit = link(
  '/app/user/domain_price/kanjia/submit',
  soon,
  data(json(params, 'DomainKanjiaParams')),
);
export const kanjiaSetting = link('/app/user/domain_price/kanjia/setting', soon, nothing);
export const myKanjiaReceived = link('/app/user/domain_price/kanjia/list/recv', soon, nothing);
/**
 * One reader for both agreeing and refusing, so the two pages accept the same offers in the same
 * form.
 */
const received = data(json(params, 'KanjiaRecvBatchPageParams'));
export const kanjiaRecvBatchAgree = link(
  '/app/user/domain_price/kanjia/list/recv/batch_agree',
  soon,
  received,
);
export const kanjiaRecvBatchRefuse = link(
  '/app/user/domain_price/kanjia/list/recv/batch_refuse',
  soon,
  received,
);
/**
 * Shared by both answers to an offer; `isAgree` in the parameters tells them apart.
 */
export const kanjiaRecvBatchResult = app(
  '/app/user/domain_price/kanjia/list/recv/batch_result',
  soon<void, KanjiaRecvBatchResultPageParams>,
);
export const myKanjiaSend = link('/app/user/domain_price/kanjia/list/send', soon, nothing);
export const kanjiaSendBatchPayConfirm = link(
  '/app/user/domain_price/kanjia/list/send/batch_pay_confirm',
  soon,
  data(json(params, 'KanjiaSendBatchPayPageParams')),
);
/**
 * Uses the same type as the confirmation, so the offers can be passed on without being converted.
 */
export const kanjiaSendBatchPayResult = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_result',
  soon<void, KanjiaSendBatchPayPageParams>,
);

// --- Selling ---

/** Begins with the tab of this number, and searches for these domains. */
export const dpMySale = link('/app/user/domain_my_sale', soon, keys({ data: whole, domains: maybe }));
/** Searches the tab `data` for words, or by a filter. */
export const dpMySaleSearch = link(
  '/app/user/domain_my_sale/search',
  soon,
  keys({ data: whole, date: maybe, keywords: maybe, params: json(filter, 'DomainAllListPageParams') }),
);
/** What was done with the listing `id` of the domain `ym`. */
export const dpMySaleLog = link('/app/user/domain_my_sale/log', soon, keys({ ym: text, id: text }));
/** Hands back true when something was sent. */
export const dpPublish = link(
  '/app/user/domain_price/publish',
  soon<boolean>,
  data(json(params, 'FixedPricePublishPageParams')),
);
/**
 * One result page for five operations: `operation` says whether listings were published, updated,
 * put on sale, taken off or deleted.
 */
export const dpPublishResult = app(
  '/app/user/domain_price/publish_result',
  soon<void, DPPublishResultPageParams>,
);
/** Hands back the changed listing, or with `batch` "1" what the user has set for many. */
export const publishYkjEdit = link(
  '/app/user/domain_price/publish_ykj_edit',
  soon<DomainSellCheckData | PublishBatchEditResult>,
  keys({ data: json(() => import('#/api/user/publish'), 'DomainSellCheckData'), batch: maybe }),
);
/**
 * The first of three steps. It takes plain domains; the next takes a record with the domains and
 * the data about points and free turns; the last takes the answers.
 */
export const batchUpdatePubDate = link('/app/user/domain_price/batch_update_pub_date', soon, data(domains));
export const batchUpdatePubDateNext = link(
  '/app/user/domain_price/batch_update_pub_date_next',
  soon,
  data(json(params, 'YkjUpdatePublishDateNextPageParams')),
);
/**
 * Takes one answer per entry, reduced to the code, message, domain and points.
 */
export const batchUpdatePubDateResult = app(
  '/app/user/domain_price/batch_update_pub_date_result',
  soon<void, UpdatePubDateResultPageParams>,
);
/**
 * Goes through the same three steps as the publish date, but its second step has a record of its
 * own, without `isUseCoin`.
 */
export const batchUpdatePubField = link('/app/user/domain_price/batch_update_pub_field', soon, data(domains));
export const batchUpdatePubFieldNext = link(
  '/app/user/domain_price/batch_update_pub_field_next',
  soon,
  data(json(params, 'BatchUpdatePubFieldNextPageParams')),
);
/**
 * Shares its parameter type with the result of the publish date, so a change to that type affects
 * both pages.
 */
export const batchUpdatePubFieldResult = app(
  '/app/user/domain_price/batch_update_pub_field_result',
  soon<void, UpdatePubDateResultPageParams>,
);

// --- The sellers' contest ---

export const supreme = link('/app/user/domain_price/supreme/supreme', soon, nothing);
/**
 * Converts the `type` of the contest's detail page between the address and the two values that the
 * code uses.
 */
const kind: Key<'expense' | 'sale'> = {
  // Accepts two spellings of "sale". Everything else, a missing or unknown value included, becomes
  // 'expense', so reading doesn't fail.
  read: (found) => (found === 'sale' || found === '销售' ? 'sale' : 'expense'),
  // Writes null for 'expense', which `read` gives back by default. 'sale' is written in the Latin
  // spelling, so the Chinese one is accepted but not produced.
  write: (value) => (value === 'sale' ? value : null),
};
/** Of the month `riqi`, or from day to day: `sjfw`. */
export const supremeDetail = link(
  '/app/user/domain_price/supreme/detail',
  soon,
  keys({ type: kind, riqi: maybe, sjfw: maybe }),
);
export const supremeActivityIntro = link('/app/user/domain_price/supreme/intro', soon, nothing);

import {
  type Choice,
  choices,
  choicesByLabel,
  decimal,
  flag,
  type Infer,
  int,
  items,
  list,
  record,
  text,
  texts,
} from '#/base/record';
import { currentBrand } from '#/base/settings';
import type { LoadOptions } from '#/state/loadable';
import type { Pagination } from '#/state/page_loader';
import { call } from './call';
import { answerWith, pageOf } from './replies';

/** A way to pay for a recharge. */
export const RechargeChannel = record({ payChannelId: text, payChannelName: text, isSelected: flag });
export type RechargeChannel = Infer<typeof RechargeChannel>;

/** A text of the app that the registrar can edit: title `bt` and body `sm`, which contains HTML. */
export const PageText = record({
  bt: text,
  sm: text,
  /** The ways to pay with Alipay and with digital currency. Only the text "zftd" contains them. */
  alipayChannels: list(RechargeChannel),
  digitalChannels: list(RechargeChannel),
});
export type PageText = Infer<typeof PageText>;

/** Returns the text with the name `lx`. */
export const getPageText = call('app/get_pagejson', {
  canRetry: true,
  fields: (lx: string) => ({ lx }),
  reply: answerWith(PageText).parse,
});

/**
 * The discount on domains with a special offer, as a fraction: 0.2 is 20 %. The listed prices of these domains already
 * include the discount.
 */
export const getRegistrationDiscount = call('app/get_pagejson', {
  quiet: true,
  fields: () => ({ lx: 'ymzcyhbl' }),
  reply: ({ data }) => decimal(data),
});

export const UpdateLog = record({ version: text, date: text, content: text });

export const getUpdateLog = call('app/get_pagejson', {
  fields: () => ({ lx: currentBrand() === 'korvan' ? 'androidbb' : 'androidbbhk' }),
  reply: answerWith(list(UpdateLog)).parse,
});

/**
 * Suggested filters (KSCX) and sort orders (PX), each for deleted domains (QZ), auctions (JJ) or fixed prices (YKJ).
 */
export type MarketForm = 'KSCX_QZ' | 'KSCX_JJ' | 'KSCX_YKJ' | 'PX_YKJ' | 'PX_QZ';

const getMarketForm = call('app/get_formjson', {
  fields: (type: MarketForm) => ({ type: type.toLowerCase() }),
  reply: ({ data }) => items(data),
});

/**
 * Returns the suggested filters or the sort orders for a market. The value of a suggested filter is a query string with
 * the conditions of the filter.
 */
export async function getMarketChoices(
  type: MarketForm,
  options: Partial<LoadOptions> = {},
): Promise<readonly Choice[]> {
  const read = type.startsWith('KSCX') ? choicesByLabel : choices;
  return (await getMarketForm.with(options)(type)).flatMap((each) => read(each));
}

export const HotAuction = record({ jssj: text, zcs_bf: text, qian: text, ym: text, wbqian: text, id: text });

/** The popular domains of the day: `yd` can be backordered, `jj` are in auctions. */
export const HotDomains = record({ yd: texts, jj: list(HotAuction) });
export type HotDomains = Infer<typeof HotDomains>;

export const getHotDomains = call('app/hot_ydjj', { reply: answerWith(HotDomains).parse });

/**
 * The numbers of the user's domains in the markets: `yd` backordered, `yddb` won by backorder, `jj` in running
 * auctions, `jjjs` in ended auctions, `csz` for sale, and `csok` sold.
 */
export const MarketCounts = record({ yd: int, yddb: int, jj: int, jjjs: int, csz: int, csok: int });
export type MarketCounts = Infer<typeof MarketCounts>;

const COUNTED_MARKETS = { rush: '1', bid: '2', price: '3' } as const;

export const getMarketCounts = call('user_main/ym_count', {
  fields: (market: keyof typeof COUNTED_MARKETS) => ({ fs: COUNTED_MARKETS[market] }),
  reply: answerWith(MarketCounts).parse,
});

// --- Help ---

export const Question = record({ id: text, bt: text, sj: text });
export type Question = Infer<typeof Question>;

export const getQuestions = call('help/list', {
  fields: (paging: Pagination, key = '') => ({ ...paging, app: '1', key: key || undefined }),
  reply: pageOf(Question),
});

/** An account manager whom the user can choose: name `xm`, QQ number `qq`. */
export const ManagerChoice = record({ uid: text, xm: text, qq: text });

export const getManagerChoices = call('user_main/kfjl_list', {
  canRetry: true,
  reply: answerWith(list(ManagerChoice)).parse,
});

export const chooseManager = call('user_main/kfjl_set', {
  idempotencyKey: 'repeatable',
  fields: (kefuid: string) => ({ kefuid }),
});

/** A notice about special offers, which the app shows once: title `bt` and text `nr`, which contains HTML. */
export const OfferNotice = record({ id: text, bt: text, nr: text, sj: text });

export const getOfferNotice = call('user_main/tanxiaoxi', {
  quiet: true,
  reply: answerWith(OfferNotice).parse,
});

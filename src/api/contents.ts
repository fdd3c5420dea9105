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
import type { Pagination } from '#/state/paged_list';
import { call } from './call';
import { answerWith, pageOf } from './replies';

/** A way to pay, by the id that a recharge names. */
export const RechargeChannel = record({ payChannelId: text, payChannelName: text, isSelected: flag });
export type RechargeChannel = Infer<typeof RechargeChannel>;

/** A text of the app that the registrar can change: its title `bt` and its body `sm`, with tags. */
export const PageText = record({
  bt: text,
  sm: text,
  alipayChannels: list(RechargeChannel),
  digitalChannels: list(RechargeChannel),
});
export type PageText = Infer<typeof PageText>;

/** `lx` names the text. */
export const getPageText = call('app/get_pagejson', {
  fields: (lx: string) => ({ lx }),
  reply: answerWith(PageText).parse,
});

/** What is saved with registrations on offer, whose prices are without it already: 0.2 is 20 %. */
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

/** Quick queries (KSCX) and orders (PX) of the markets for deleted domains (QZ), auctions (JJ) and fixed prices (YKJ). */
export type MarketForm = 'KSCX_QZ' | 'KSCX_JJ' | 'KSCX_YKJ' | 'PX_YKJ' | 'PX_QZ';

const getMarketForm = call('app/get_formjson', {
  fields: (type: MarketForm) => ({ type: type.toLowerCase() }),
  reply: ({ data }) => items(data),
});

/** The choices of a market's lists. A quick query stands for its conditions, written as in an address. */
export async function getMarketChoices(
  type: MarketForm,
  options: Partial<LoadOptions> = {},
): Promise<readonly Choice[]> {
  const read = type.startsWith('KSCX') ? choicesByLabel : choices;
  return (await getMarketForm.with(options)(type)).flatMap((each) => read(each));
}

/** An auction that many look at. */
export const HotAuction = record({ jssj: text, zcs_bf: text, qian: text, ym: text, wbqian: text, id: text });

/** The domains of the day: to be ordered `yd`, and in auction `jj`. */
export const HotDomains = record({ yd: texts, jj: list(HotAuction) });
export type HotDomains = Infer<typeof HotDomains>;

export const getHotDomains = call('app/hot_ydjj', { reply: answerWith(HotDomains).parse });

/** What the user has in the markets: orders `yd` and won `yddb`, auctions `jj` and ended `jjjs`, on sale `csz` and sold `csok`. */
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

/** An account manager who can be chosen. */
export const ManagerChoice = record({ uid: text, xm: text, qq: text });

export const getManagerChoices = call('user_main/kfjl_list', {
  reply: answerWith(list(ManagerChoice)).parse,
});

export const chooseManager = call('user_main/kfjl_set', {
  idempotencyKey: 'repeatable',
  fields: (kefuid: string) => ({ kefuid }),
});

/** A notice about bargains that pops up once: its title `bt` and its text `nr`, with tags. */
export const OfferNotice = record({ id: text, bt: text, nr: text, sj: text });

export const getOfferNotice = call('user_main/tanxiaoxi', {
  quiet: true,
  reply: answerWith(OfferNotice).parse,
});

import {
  type Choice,
  choices,
  decimal,
  flag,
  int,
  labels,
  list,
  type Of,
  record,
  text,
  texts,
} from '#/base/record';
import { flavor } from '#/base/settings';
import type { Paging } from '#/state/paged_list';
import { call } from './call';
import { pageOf, resp } from './replies';

/** A way to pay, by the id that a recharge names. */
export const ChargeChannelData = record({ payChannelId: text, payChannelName: text, isSelected: flag });
export type ChargeChannelData = Of<typeof ChargeChannelData>;

/** A text of the app that the registrar can change: its title `bt` and its body `sm`, with tags. */
export const PageJsonData = record({
  bt: text,
  sm: text,
  alipayChannels: list(ChargeChannelData),
  digitalChannels: list(ChargeChannelData),
});
export type PageJsonData = Of<typeof PageJsonData>;

/** `lx` names the text. */
export const getPageJson = call('app/get_pagejson', {
  fields: (lx: string) => ({ lx }),
  reply: resp(PageJsonData).of,
});

/** What is saved with registrations on offer, whose prices are without it already: 0.2 is 20 %. */
export const getRegDiscount = call('app/get_pagejson', {
  quiet: true,
  fields: () => ({ lx: 'ymzcyhbl' }),
  reply: ({ data }) => decimal(data),
});

export const UpdateLog = record({ version: text, date: text, content: text });
export type UpdateLog = Of<typeof UpdateLog>;

export const getUpdateLog = call('app/get_pagejson', {
  fields: () => ({ lx: flavor() === 'koRvan' ? 'androidbb' : 'androidbbhk' }),
  reply: resp(list(UpdateLog)).of,
});

/** Quick queries (KSCX) and orders (PX) of the markets for deleted domains (QZ), auctions (JJ) and fixed prices (YKJ). */
export type FromJsonType = 'KSCX_QZ' | 'KSCX_JJ' | 'KSCX_YKJ' | 'PX_YKJ' | 'PX_QZ';

const formJson = call('app/get_formjson', {
  fields: (type: FromJsonType) => ({ type: type.toLowerCase() }),
  reply: ({ data }): readonly unknown[] => (Array.isArray(data) ? data : []),
});

/** The choices of a market's lists. A quick query stands for its conditions, written as in an address. */
export async function getFromJson(type: FromJsonType): Promise<readonly Choice[]> {
  const read = type.startsWith('KSCX') ? labels : choices;
  return (await formJson(type)).flatMap((each) => read(each));
}

/** An auction that many look at. */
export const HotJjData = record({ jssj: text, zcs_bf: text, qian: text, ym: text, wbqian: text, id: text });
export type HotJjData = Of<typeof HotJjData>;

/** The domains of the day: to be ordered `yd`, and in auction `jj`. */
export const HotYdjjData = record({ yd: texts, jj: list(HotJjData) });
export type HotYdjjData = Of<typeof HotYdjjData>;

export const getHotYdJj = call('app/hot_ydjj', { reply: resp(HotYdjjData).of });

/** What the user has in the markets: orders `yd` and won `yddb`, auctions `jj` and ended `jjjs`, on sale `csz` and sold `csok`. */
export const DomainCountData = record({ yd: int, yddb: int, jj: int, jjjs: int, csz: int, csok: int });
export type DomainCountData = Of<typeof DomainCountData>;

export const MyDomainCountType = { rush: '1', bid: '2', price: '3' } as const;

export const getYmCount = call('user_main/ym_count', {
  fields: (market: keyof typeof MyDomainCountType) => ({ fs: MyDomainCountType[market] }),
  reply: resp(DomainCountData).of,
});

// --- Help ---

export const QuestionListData = record({ id: text, bt: text, sj: text });
export type QuestionListData = Of<typeof QuestionListData>;

export const getQuestionList = call('help/list', {
  fields: (paging: Paging, key = '') => ({ ...paging, app: '1', key: key || undefined }),
  reply: pageOf(QuestionListData),
});

/** An account manager who can be chosen. */
export const PrivateCustomerData = record({ uid: text, xm: text, qq: text });
export type PrivateCustomerData = Of<typeof PrivateCustomerData>;

export const getPrivateCustomer = call('user_main/kfjl_list', { reply: resp(list(PrivateCustomerData)).of });

export const setPrivateCustomer = call('user_main/kfjl_set', {
  fields: (kefuid: string) => ({ kefuid }),
});

/** A notice about bargains that pops up once: its title `bt` and its text `nr`, with tags. */
export const TanxiaoxiData = record({ id: text, bt: text, nr: text, sj: text });
export type TanxiaoxiData = Of<typeof TanxiaoxiData>;

export const tanxiao = call('user_main/tanxiaoxi', { quiet: true, reply: resp(TanxiaoxiData).of });

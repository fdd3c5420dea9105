import { amountOf } from '#/base/money';
import { amount, int, list, type Of, record, text } from '#/base/record';
import { t } from '#/base/texts';
import { call } from './call';
import { dataOf, resp, RespBase } from './replies';

/** What domains with the suffix `hz` cost: `zcjg` to register, `xfjg` for a year more. */
export const RespDomainRegisterListModelDataPrice = record({
  /** On offer; only 1 lets the discount for many domains apply too. */
  cx: int,
  hz: text,
  id: int,
  nozc: int,
  /** Its place in the list. */
  px: int,
  sj: text,
  sm: text,
  xfjg: amount,
  zcjg: amount,
  zcs: text,
  zjkzcs1: text,
  zjkzcs2: text,
  zrzcs: text,
});
export type RespDomainRegisterListModelDataPrice = Of<typeof RespDomainRegisterListModelDataPrice>;

/** Somebody has registered a domain. */
export const RespDomainRegisterListModelDataReg = record({ tjsj: text, uid: text, ym: text });
export type RespDomainRegisterListModelDataReg = Of<typeof RespDomainRegisterListModelDataReg>;

export const content = ({ uid, ym }: RespDomainRegisterListModelDataReg): string =>
  t('{uid} 注册了 {ym}', { uid, ym });

export const RespDomainRegisterListModelData = record({
  last_reg: list(RespDomainRegisterListModelDataReg),
  ymjg: list(RespDomainRegisterListModelDataPrice),
});
export type RespDomainRegisterListModelData = Of<typeof RespDomainRegisterListModelData>;

export const renewPriceList = call('reg/app', { reply: dataOf(RespDomainRegisterListModelData) });

// --- What can be registered ---

/** A domain that fits what was typed; with its `key` the server says how it stands. */
export const RespDomainQueryResModelDataItem = record({
  lx: int,
  ym: text,
  data: text,
  id: text,
  cd: int,
  key: text,
});

/** The domains that were asked for, similar ones, and what the registrar recommends. */
export const RespDomainQueryResModelData = record({
  cx: list(RespDomainQueryResModelDataItem),
  gxq: list(RespDomainQueryResModelDataItem),
  tj: list(RespDomainQueryResModelDataItem),
});

export const queryRes = call('reg/tj_list', {
  fields: (ym: string) => ({ ym }),
  reply: resp(RespDomainQueryResModelData).of,
});

/** Whether a domain can be had, and for how much. The cart for registrations keeps these on the device. */
export const RespDomainStatusModel = record({
  code: int,
  msg: text,
  jg: text,
  qian: text,
  /** "1": it costs more than its ending does. */
  yijia: text,
  id: text,
  scsj: text,
  sclx: text,
  ym: text,
  /** 1 free, 2 registered, 3 on sale, 4 in an auction, 5 to be reserved. */
  zt: int,
});
export type RespDomainStatusModel = Of<typeof RespDomainStatusModel>;

export const price = ({ jg }: Pick<RespDomainStatusModel, 'jg'>): number => amountOf(jg);
export const isYiJia = ({ yijia }: Pick<RespDomainStatusModel, 'yijia'>): boolean => yijia === '1';

export const status = call('reg/cha', {
  quiet: true,
  mayRefuse: true,
  fields: (key: string, ym: string) => ({ ym, key }),
  reply: RespDomainStatusModel.of,
});

// --- Registering ---

/** The template for the registrant, when the user chooses none. */
export const getMrmb = call('reg/get_mrmb', { quiet: true, reply: (json) => text(json.data) });

/** `sl` coupons for domains with the suffix `hz`. */
export const RespDomainRegisterTicketModelData = record({ hz: text, sl: text, lx: text });
export type RespDomainRegisterTicketModelData = Of<typeof RespDomainRegisterTicketModelData>;

/** The coupons of the account; `data2` are those for several suffixes. */
export const RespDomainRegisterTicketModel = record({
  data: list(RespDomainRegisterTicketModelData),
  count: int,
  data2: list(RespDomainRegisterTicketModelData),
  count2: int,
});
export type RespDomainRegisterTicketModel = Of<typeof RespDomainRegisterTicketModel>;

export const registerTicket = call('reg/get_zcq', { reply: RespDomainRegisterTicketModel.of });

/**
 * `syyhq` takes a coupon for registrations with 1, one for several suffixes with 2, none with 0. `qr` agrees to the price
 * that an earlier answer has named.
 */
export const doRegDomain = call('reg/p_reg', {
  binding: true,
  mayRefuse: true,
  fields: (fzid: string, syyhq: number, ym: string, { qr }: { readonly qr?: string } = {}) => ({
    ym,
    syyhq,
    fzid,
    qr,
  }),
  reply: RespBase.of,
});

/** Pays for a domain out of the account. Here the code 2 is no success: it means too little money. */
export const batchPay = call('user_ym/buqian', {
  binding: true,
  fields: (ym: string) => ({ ym }),
});

/** Whether a new domain can be given back, and what for. */
export const doVerifyNewRegDomain = call('user_ym/ymreg_sc', {
  quiet: true,
  mayRefuse: true,
  fields: (ym: string) => ({ ym, yz: '1' }),
  reply: RespBase.of,
});

/** Gives a new domain back. */
export const doDelNewRegDomain = call('user_ym/ymreg_sc', {
  binding: true,
  quiet: true,
  mayRefuse: true,
  fields: (ym: string) => ({ ym }),
  reply: RespBase.of,
});

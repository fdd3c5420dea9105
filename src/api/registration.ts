import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { amount, type Infer, int, list, record, text } from '#/base/record';
import { call } from './call';
import { answerWith, dataOf, ServerAnswer } from './replies';

/** What domains with the suffix `hz` cost: `zcjg` to register, `xfjg` for a year more. */
export const SuffixPrice = record({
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
export type SuffixPrice = Infer<typeof SuffixPrice>;

/** Somebody has registered a domain. */
export const RecentRegistration = record({ tjsj: text, uid: text, ym: text });
export type RecentRegistration = Infer<typeof RecentRegistration>;

export const registrationNews = ({ uid, ym }: RecentRegistration): string =>
  t('{uid} 注册了 {ym}', { uid, ym });

export const RegistrationStart = record({
  last_reg: list(RecentRegistration),
  ymjg: list(SuffixPrice),
});

export const getRegistrationStart = call('reg/app', { reply: dataOf(RegistrationStart) });

// --- What can be registered ---

/** A domain that fits what was typed; with its `key` the server says how it stands. */
export const FoundDomain = record({
  lx: int,
  ym: text,
  data: text,
  id: text,
  cd: int,
  key: text,
});

/** The domains that were asked for, similar ones, and what the registrar recommends. */
export const FoundDomains = record({
  cx: list(FoundDomain),
  gxq: list(FoundDomain),
  tj: list(FoundDomain),
});

export const findDomains = call('reg/tj_list', {
  fields: (ym: string) => ({ ym }),
  reply: answerWith(FoundDomains).parse,
});

/** Whether a domain can be had, and for how much. The cart for registrations keeps these on the device. */
export const Availability = record({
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
export type Availability = Infer<typeof Availability>;

export const registrationPrice = ({ jg }: Pick<Availability, 'jg'>): number => parseAmount(jg);
export const isPremium = ({ yijia }: Pick<Availability, 'yijia'>): boolean => yijia === '1';

export const getAvailability = call('reg/cha', {
  quiet: true,
  returnRefusal: true,
  fields: (key: string, ym: string) => ({ ym, key }),
  reply: Availability.parse,
});

// --- Registering ---

/** The template for the registrant, when the user chooses none. */
export const getDefaultRegistrantTemplate = call('reg/get_mrmb', {
  quiet: true,
  reply: (json) => text(json.data),
});

/** `sl` coupons for domains with the suffix `hz`. */
export const RegistrationCoupon = record({ hz: text, sl: text, lx: text });
export type RegistrationCoupon = Infer<typeof RegistrationCoupon>;

/** The coupons of the account; `data2` are those for several suffixes. */
export const RegistrationCoupons = record({
  data: list(RegistrationCoupon),
  count: int,
  data2: list(RegistrationCoupon),
  count2: int,
});
export type RegistrationCoupons = Infer<typeof RegistrationCoupons>;

export const getRegistrationCoupons = call('reg/get_zcq', { reply: RegistrationCoupons.parse });

/**
 * `syyhq` takes a coupon for registrations with 1, one for several suffixes with 2, none with 0. `qr` agrees to the price
 * that an earlier answer has named.
 */
export const registerDomain = call('reg/p_reg', {
  idempotencyKey: ['ym'],
  returnRefusal: true,
  fields: (fzid: string, syyhq: number, ym: string, { qr }: { readonly qr?: string } = {}) => ({
    ym,
    syyhq,
    fzid,
    qr,
  }),
  reply: ServerAnswer.parse,
});

/** Pays for a domain out of the account. The code 2 means too little money, and comes as a refusal that nobody has told. */
export const payForDomain = call('user_ym/buqian', {
  onlyCode1: true,
  idempotencyKey: ['ym'],
  fields: (ym: string) => ({ ym }),
});

/** Whether a new domain can be given back, and what for. */
export const checkReturnable = call('user_ym/ymreg_sc', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym, yz: '1' }),
  reply: ServerAnswer.parse,
});

/** Gives a new domain back. */
export const returnNewDomain = call('user_ym/ymreg_sc', {
  onlyCode1: true,
  idempotencyKey: ['ym'],
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym }),
  reply: ServerAnswer.parse,
});

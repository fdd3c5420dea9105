import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { amount, type Infer, int, list, record, text } from '#/base/record';
import { call } from './call';
import { answerWith, dataOf, ServerAnswer } from './replies';

/** The prices of the suffix `hz`: `zcjg` for a registration, `xfjg` for the renewal by a year. */
export const SuffixPrice = record({
  /**
   * 0: no special offer. 1: a special offer with the discount from `getRegistrationDiscount`. Other values: a special
   * offer without this discount.
   */
  cx: int,
  hz: text,
  id: int,
  nozc: int,
  /** The position in the price list. */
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

/** A recent registration by any user. */
export const RecentRegistration = record({ tjsj: text, uid: text, ym: text });
export type RecentRegistration = Infer<typeof RecentRegistration>;

export const registrationNews = ({ uid, ym }: RecentRegistration): string =>
  t('{uid} 注册了 {ym}', { uid, ym });

export const RegistrationStart = record({
  last_reg: list(RecentRegistration),
  ymjg: list(SuffixPrice),
});

export const getRegistrationStart = call('reg/app', { reply: dataOf(RegistrationStart) });

// --- Search for available domains ---

/** A suggested domain. `getAvailability` needs its `key`. */
export const FoundDomain = record({
  lx: int,
  ym: text,
  data: text,
  id: text,
  cd: int,
  key: text,
});

/** The requested domains `cx`, similar domains `gxq`, and recommended domains `tj`. */
export const FoundDomains = record({
  cx: list(FoundDomain),
  gxq: list(FoundDomain),
  tj: list(FoundDomain),
});

export const findDomains = call('reg/tj_list', {
  fields: (ym: string) => ({ ym }),
  reply: answerWith(FoundDomains).parse,
});

/** Whether a domain can be registered, and its price `jg`. The registration cart stores this record on the device. */
export const Availability = record({
  code: int,
  msg: text,
  jg: text,
  qian: text,
  /** "1": a premium domain, which costs more than other domains with its suffix. */
  yijia: text,
  id: text,
  scsj: text,
  sclx: text,
  ym: text,
  /** The state. 1: can be registered. 2: already registered. 3: for sale. 4: in an auction. 5: can be backordered. */
  zt: int,
});
export type Availability = Infer<typeof Availability>;

export const registrationPrice = ({ jg }: Pick<Availability, 'jg'>): number | undefined => parseAmount(jg);
export const isPremium = ({ yijia }: Pick<Availability, 'yijia'>): boolean => yijia === '1';

export const getAvailability = call('reg/cha', {
  quiet: true,
  returnRefusal: true,
  fields: (key: string, ym: string) => ({ ym, key }),
  reply: Availability.parse,
});

// --- Registering ---

/** Returns the id of the registrant template that is used if the user selects none. */
export const getDefaultRegistrantTemplate = call('reg/get_mrmb', {
  quiet: true,
  reply: (json) => text(json.data),
});

/** The number `sl` of coupons for registrations with the suffix `hz`. */
export const RegistrationCoupon = record({ hz: text, sl: text, lx: text });
export type RegistrationCoupon = Infer<typeof RegistrationCoupon>;

/**
 * The coupons of the account. `data2` are coupons that are valid for several suffixes. `count` and `count2` are the
 * numbers of coupons in both lists.
 */
export const RegistrationCoupons = record({
  data: list(RegistrationCoupon),
  count: int,
  data2: list(RegistrationCoupon),
  count2: int,
});
export type RegistrationCoupons = Infer<typeof RegistrationCoupons>;

export const getRegistrationCoupons = call('reg/get_zcq', { reply: RegistrationCoupons.parse });

/**
 * Registers a domain. `syyhq` selects the coupon: 0 none, 1 for one suffix, 2 for several suffixes. `qr` is the price
 * from an earlier reply, which the user has accepted.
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

/**
 * Pays for a domain from the balance. If the balance is too low, the server replies with code 2, and the call returns
 * code -1. The call shows no message in this case: the caller must show a message.
 */
export const payForDomain = call('user_ym/buqian', {
  onlyCode1: true,
  idempotencyKey: ['ym'],
  fields: (ym: string) => ({ ym }),
});

/** Checks whether a newly registered domain can be deleted, and returns the fee as `qian`. */
export const checkReturnable = call('user_ym/ymreg_sc', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym, yz: '1' }),
  reply: ServerAnswer.parse,
});

/** Deletes a newly registered domain. Its registration fee is refunded. */
export const returnNewDomain = call('user_ym/ymreg_sc', {
  onlyCode1: true,
  idempotencyKey: ['ym'],
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym }),
  reply: ServerAnswer.parse,
});

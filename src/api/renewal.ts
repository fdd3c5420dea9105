import { parseAmount } from '#/base/money';
import { amount, type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from './call';
import { optionsOf } from './options';
import { answerWith, dataOf, pageOf, parseBatchAnswer } from './replies';

/** The terms of a renewal: the number of years `nian`, the registry interface `jk`, and the domain group `fzid`. */
export interface RenewTerms {
  readonly fzid: string;
  readonly nian: string;
  readonly jk: string;
}

/** The current state of the domain. */
export const RenewedDomain = record({
  dqsj: text,
  id: text,
  maizt: int,
  uid: text,
  whoiszt: int,
  xfzt: text,
  zcs: text,
  zcsj: text,
  zjkzt: text,
  zt: int,
});

/** Another registry interface that can renew the domain. */
export const OtherInterface = record({ jk: text });

/**
 * The reply to the check before a renewal or a transfer out. Contains the price `qian` and the registry interface `jk`.
 */
export const RenewalCheck = answerWith(RenewedDomain, {
  zcs: text,
  zhxx: text,
  kv: text,
  jk: text,
  ifyh: text,
  ifyhq: text,
  cs: OtherInterface,
});
export type RenewalCheck = Infer<typeof RenewalCheck>;

/** Returns the price from the reply to `checkRenewal`. Undefined if the reply contains no price. */
export const renewalPrice = ({ qian }: Pick<RenewalCheck, 'qian'>): number | undefined => parseAmount(qian);

export const checkRenewal = call('user_ym/xufei_yz', {
  quiet: true,
  returnRefusal: true,
  fields: ({ fzid, nian, jk }: RenewTerms, ym: string) => ({ fzid, nian, jk, ym }),
  reply: RenewalCheck.parse,
});

/** Renews domains. `qr` contains the accepted price of each domain, in the order of the domains. */
export const renewDomains = call('user_ym/xufei_add', {
  idempotencyKey: ['ym'],
  returnRefusal: true,
  fields: (
    domains: readonly string[],
    { fzid, nian, jk }: RenewTerms,
    { qr = [] }: { readonly qr?: readonly string[] } = {},
  ) => ({ fzid, nian, jk, ...indexedFields('ym', domains), ...indexedFields('qr', qr) }),
  reply: parseBatchAnswer,
});

/** A renewal by `xfnian` years for the price `qian`. `dqsj` is the expiry date before the renewal. */
export const Renewal = record({
  ym: text,
  dqsj: text,
  xfnian: text,
  qian: text,
  sj: text,
  zt: int,
  zt_txt: text,
  dianzt: int,
  sm: text,
  /** The name of the registry interface. */
  jk_txt: text,
  count: text,
});

export const getRenewals = call('user_ym/xufei_list', {
  fields: (paging: Pagination, { zt, sou }: { readonly zt: string; readonly sou: string }) => ({
    ...paging,
    zt,
    sou,
  }),
  reply: pageOf(Renewal),
});

export const getRenewalStates = optionsOf('xfzt', { xfzt: '1', ios: '1' });

/** The costs of an expired domain: `shjg` for the redemption, `xfjg` for the renewal by a year. */
export const RedemptionPrice = record({ shjg: amount, xfjg: amount });

export const getRedemptionPrice = call('user_ym/cha_shxfjg', {
  canRetry: true,
  fields: (ym: string) => ({ ym }),
  reply: dataOf(RedemptionPrice),
});

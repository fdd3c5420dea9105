import { parseAmount } from '#/base/money';
import { amount, type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from './call';
import { optionsOf } from './options';
import { answerWith, dataOf, pageOf, parseBatchAnswer } from './replies';

/** For how many years, through which interface of the registry, and the group of the domains. */
export interface RenewTerms {
  readonly fzid: string;
  readonly nian: string;
  readonly jk: string;
}

/** How the domain stands. */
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

/** Another interface that can renew the domain. */
export const OtherInterface = record({ jk: text });

/** Whether a domain can be renewed or transferred out: what it costs, `qian`, and the registry's interface `jk`. */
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

/** None when the server names no price. */
export const renewalPrice = ({ qian }: Pick<RenewalCheck, 'qian'>): number | undefined =>
  /\d/.test(qian) ? parseAmount(qian) : undefined;

export const checkRenewal = call('user_ym/xufei_yz', {
  quiet: true,
  returnRefusal: true,
  fields: ({ fzid, nian, jk }: RenewTerms, ym: string) => ({ fzid, nian, jk, ym }),
  reply: RenewalCheck.parse,
});

/** `qr` agrees to a price for each domain, in their order. */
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

/** A renewal by `xfnian` years, before the domain's expiry `dqsj`, for `qian`. */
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
  /** The registry's interface. */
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

/** What an expired domain costs: `shjg` to get it back, `xfjg` for a year more. */
export const RedemptionPrice = record({ shjg: amount, xfjg: amount });

export const getRedemptionPrice = call('user_ym/cha_shxfjg', {
  fields: (ym: string) => ({ ym }),
  reply: dataOf(RedemptionPrice),
});

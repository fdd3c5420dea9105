import { amountOf } from '#/base/money';
import { amount, int, type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call, indexed } from './call';
import { optionsOf } from './options';
import { dataOf, pageOf, resp, results } from './replies';

/** For how many years, through which interface of the registry, and the group of the domains. */
export interface RenewTerms {
  readonly fzid: string;
  readonly nian: string;
  readonly jk: string;
}

/** How the domain stands. */
export const RespDomainOutRenewVerifyModelData = record({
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
export const RenewVerifyCsData = record({ jk: text });

/** Whether a domain can be renewed or transferred out: what it costs, `qian`, and the registry's interface `jk`. */
export const RespDomainOutRenewVerifyModel = resp(RespDomainOutRenewVerifyModelData, {
  zcs: text,
  zhxx: text,
  kv: text,
  jk: text,
  ifyh: text,
  ifyhq: text,
  cs: RenewVerifyCsData,
});
export type RespDomainOutRenewVerifyModel = Of<typeof RespDomainOutRenewVerifyModel>;

/** None when the server names no price. */
export const price = ({ qian }: Pick<RespDomainOutRenewVerifyModel, 'qian'>): number | undefined =>
  /\d/.test(qian) ? amountOf(qian) : undefined;

export const renewVerify = call('user_ym/xufei_yz', {
  quiet: true,
  mayRefuse: true,
  fields: ({ fzid, nian, jk }: RenewTerms, ym: string) => ({ fzid, nian, jk, ym }),
  reply: RespDomainOutRenewVerifyModel.of,
});

/** `qr` agrees to a price for each domain, in their order. */
export const renewSubmit = call('user_ym/xufei_add', {
  binding: true,
  mayRefuse: true,
  fields: (
    domains: readonly string[],
    { fzid, nian, jk }: RenewTerms,
    { qr = [] }: { readonly qr?: readonly string[] } = {},
  ) => ({ fzid, nian, jk, ...indexed('ym', domains), ...indexed('qr', qr) }),
  reply: results,
});

/** A renewal by `xfnian` years, before the domain's expiry `dqsj`, for `qian`. */
export const RespRenewListData = record({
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
export type RespRenewListData = Of<typeof RespRenewListData>;

export const renewList = call('user_ym/xufei_list', {
  fields: (paging: Paging, { zt, sou }: { readonly zt: string; readonly sou: string }) => ({
    ...paging,
    zt,
    sou,
  }),
  reply: pageOf(RespRenewListData),
});

export const renewStatus = optionsOf('xfzt', { xfzt: '1', ios: '1' });

/** What an expired domain costs: `shjg` to get it back, `xfjg` for a year more. */
export const RenewRedeemPrice = record({ shjg: amount, xfjg: amount });
export type RenewRedeemPrice = Of<typeof RenewRedeemPrice>;

export const getRenewRedeemPrice = call('user_ym/cha_shxfjg', {
  fields: (ym: string) => ({ ym }),
  reply: dataOf(RenewRedeemPrice),
});

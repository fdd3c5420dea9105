import { amountOf } from '#/base/money';
import { int, type Of, record, text } from '#/base/record';
import { resp } from '../replies';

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

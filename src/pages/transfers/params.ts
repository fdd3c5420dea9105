import type { RespBase } from '#/api/replies';
import { flag, int, type Of, optional, record, texts } from '#/base/record';

/** What a check has found; `qr` confirms a price `qian` that was agreed on, `jk` is the registrar's interface. */
export interface DomainIntoVerifyData extends Pick<
  RespBase,
  'code' | 'msg' | 'ym' | 'qr' | 'qian' | 'yijia' | 'cz'
> {
  readonly jk: string;
}

export const DomainIntoPageParams = record({ domains: texts, isBatch: optional(flag) });
export type DomainIntoPageParams = Of<typeof DomainIntoPageParams>;
export interface DomainIntoVerifyParams {
  readonly domains: readonly string[];
  readonly remark: string;
}
export interface DomainIntoResultParams {
  readonly list: readonly DomainIntoVerifyData[];
  readonly remark: string;
}

/** `index` is the way in which they leave: the tab. */
export const DomainOutPageParams = record({ index: int, domains: texts });

/** Domains that stay at the registrar `zcs`, in the account `zid` there, and are to be traded here. */
export interface DomainEntryVerifyPageParams {
  readonly domains: readonly string[];
  readonly zcs: string;
  readonly zid: string;
  readonly price: string;
}

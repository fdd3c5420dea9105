import type { RespBase } from '#/api/replies';
import { flag, int, optional, record, text, texts } from '#/base/record';

/** What a check has found; `qr` confirms a price `qian` that was agreed on, `jk` is the registrar's interface. */
export interface DomainIntoVerifyData extends Pick<
  RespBase,
  'code' | 'msg' | 'ym' | 'qr' | 'qian' | 'yijia' | 'cz'
> {
  readonly jk: string;
}

export const DomainIntoPageParams = record({ domains: texts, isBatch: optional(flag) });
export const DomainIntoVerifyParams = record({ domains: texts, remark: text });
export interface DomainIntoResultParams {
  readonly list: readonly DomainIntoVerifyData[];
  readonly remark: string;
}

/** `index` is the way in which they leave: the tab. */
export const DomainOutPageParams = record({ index: int, domains: texts });

/** Domains that stay at the registrar `zcs`, in the account `zid` there, and are to be traded here. */
export const DomainEntryVerifyPageParams = record({ domains: texts, zcs: text, zid: text, price: text });

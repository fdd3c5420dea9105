import type { RespBase } from '#/api/replies';
import { flag, int, type Of, optional, record, texts } from '#/base/record';

export const DomainIntoPageParams = record({ domains: texts, isBatch: optional(flag) });
export type DomainIntoPageParams = Of<typeof DomainIntoPageParams>;
/** Lines with the domain and, behind a bar, the code that lets it be moved. */
export interface DomainIntoVerifyParams {
  readonly domains: readonly string[];
  readonly remark: string;
}
export interface DomainIntoResultParams {
  /** Such lines, each with the price `yijia` to which the user has agreed, if it costs more than usual. */
  readonly list: readonly Pick<RespBase, 'ym' | 'yijia'>[];
  readonly remark: string;
}

/** `index` is the way in which they leave: the tab. */
export const DomainOutPageParams = record({ index: int, domains: texts });
export type DomainOutPageParams = Of<typeof DomainOutPageParams>;

/** Domains that stay at the registrar `zcs`, in the account `zid` there, and are to be traded here. */
export interface DomainEntryVerifyPageParams {
  readonly domains: readonly string[];
  readonly zcs: string;
  readonly zid: string;
}

import type { ServerAnswer } from '#/api/replies';
import { flag, type Infer, int, optional, record, texts } from '#/base/record';

export const TransferInParams = record({ domains: texts, isBatch: optional(flag) });
export type TransferInParams = Infer<typeof TransferInParams>;
/** Lines with the domain and, behind a bar, the code that lets it be moved. */
export interface TransferInCheckParams {
  readonly domains: readonly string[];
  readonly remark: string;
}
export interface TransferInResultParams {
  /** Such lines, each with the price `yijia` to which the user has agreed, if it costs more than usual. */
  readonly list: readonly Pick<ServerAnswer, 'ym' | 'yijia'>[];
  readonly remark: string;
}

/** `index` is the way in which they leave: the tab. */
export const TransferOutParams = record({ index: int, domains: texts });
export type TransferOutParams = Infer<typeof TransferOutParams>;

/** Domains that stay at the registrar `zcs`, in the account `zid` there, and are to be traded here. */
export interface DomainEntryVerifyParams {
  readonly domains: readonly string[];
  readonly zcs: string;
  readonly zid: string;
}

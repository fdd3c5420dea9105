import type { ServerAnswer } from '#/api/replies';
import { flag, type Infer, int, optional, record, texts } from '#/base/record';

export const TransferInParams = record({ domains: texts, isBatch: optional(flag) });
export type TransferInParams = Infer<typeof TransferInParams>;
/** Each line in `domains` contains a domain, a "|" and its transfer code. */
export interface TransferInCheckParams {
  readonly domains: readonly string[];
  readonly remark: string;
}
export interface TransferInResultParams {
  /**
   * `ym` is a line with a domain and its transfer code. `yijia` is the value from the reply to the check. With this
   * value, the request accepts a price that is higher than usual.
   */
  readonly list: readonly Pick<ServerAnswer, 'ym' | 'yijia'>[];
  readonly remark: string;
}

/** `index` is the tab, that is, the way to transfer the domains out: see `OUT_WAYS`. */
export const TransferOutParams = record({ index: int, domains: texts });
export type TransferOutParams = Infer<typeof TransferOutParams>;

/** Domains that stay at the registrar `zcs`, in the user's account `zid` there, but will be traded here. */
export interface DomainEntryVerifyParams {
  readonly domains: readonly string[];
  readonly zcs: string;
  readonly zid: string;
}

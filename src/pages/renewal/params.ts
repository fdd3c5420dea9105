import { flag, int, type Of, optional, record, text, texts } from '#/base/record';
import type { DomainIntoVerifyData } from '../transfers/params';

/** Domains to be checked before they leave, or are renewed for `nian` years. */
export const DomainOutOrRenewVerifyPageParams = record({
  isOut: flag,
  /** How they leave and for which registrar, and below why. */
  fs: optional(text),
  zcs: optional(text),
  fzid: optional(text),
  nian: optional(int),
  jk: optional(text),
  reasons: optional(texts),
  domains: texts,
});
export type DomainOutOrRenewVerifyPageParams = Of<typeof DomainOutOrRenewVerifyPageParams>;

export interface DomainRenewResultParams {
  readonly list: readonly DomainIntoVerifyData[];
  readonly params: DomainOutOrRenewVerifyPageParams;
}

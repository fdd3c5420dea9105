import { flag, optional, record, texts } from '#/base/record';

export const DomainBatchRegisterPageParams = record({
  domains: texts,
  /** They come from the cart. */
  isCartEnter: optional(flag),
});

export interface DomainRegisterParams {
  readonly domains: readonly string[];
  /** The coupons that are used, as `doRegDomain` takes them. */
  readonly useYhq: number;
  readonly fzid: string;
}

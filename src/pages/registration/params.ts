import { flag, optional, record, texts } from '#/base/record';

export const BatchRegisterParams = record({
  domains: texts,
  /** They come from the cart. */
  isCartEnter: optional(flag),
});

export interface RegisterResultParams {
  readonly domains: readonly string[];
  /** The coupons that are used, as `registerDomain` takes them. */
  readonly couponKind: number;
  readonly fzid: string;
}

import { flag, optional, record, texts } from '#/base/record';

export const BatchRegisterParams = record({
  domains: texts,
  /** Whether the names come from the registration cart. If not, the page offers to add the names in the cart. */
  isCartEnter: optional(flag),
});

export interface RegisterResultParams {
  readonly domains: readonly string[];
  /** The kind of coupon to use, as `registerDomain` expects it. */
  readonly couponKind: number;
  readonly fzid: string;
}

import { flag, optional, record, texts } from '#/base/record';

export const BatchRegisterParams = record({
  domains: texts,
  /**
   * Whether the names come from the registration cart. If not, the page asks whether to register the names in the cart
   * too.
   */
  isCartEnter: optional(flag),
});

export interface RegisterResultParams {
  readonly domains: readonly string[];
  /** The kind of coupon that pays for the names: see `CouponKind`. 0 if the names are paid with money. */
  readonly couponKind: number;
  readonly fzid: string;
}

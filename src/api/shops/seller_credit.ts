import { flag, type Infer, record } from '#/base/record';

/** What a seller hides of the shop, in the order of the codes 1 to 7 by which it is saved. */
export const HiddenFacts = record({
  /** The shop's picture, its name, and its id in the ranking. */
  dptx: flag,
  dpmc: flag,
  dpid: flag,
  /** How far the seller can be trusted. */
  mjxy: flag,
  /** The id by which the shop's listings are found. */
  ykjdpid: flag,
  /** The seller's own id. */
  mjid: flag,
  /** Since when the shop is open. */
  kdsj: flag,
});
export type HiddenFacts = Infer<typeof HiddenFacts>;

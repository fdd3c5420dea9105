import { flag, type Infer, record } from '#/base/record';

/**
 * The facts about a shop that the seller can hide from visitors. True means hidden. The order of the fields matters,
 * because the server identifies the facts by their positions, from 1 to 7.
 */
export const HiddenFacts = record({
  /** The shop's logo, its name, and its id in the ranking. */
  dptx: flag,
  dpmc: flag,
  dpid: flag,
  /** The seller's credit rating. */
  mjxy: flag,
  /** The id with which visitors can search for the shop's listings. */
  ykjdpid: flag,
  /** The seller's account id. */
  mjid: flag,
  /** The opening date of the shop. */
  kdsj: flag,
});
export type HiddenFacts = Infer<typeof HiddenFacts>;

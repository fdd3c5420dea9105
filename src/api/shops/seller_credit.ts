import { flag, type Infer, record } from '#/base/record';

/** What a seller hides from visitors. The order of the fields matters: the server saves them by the codes 1 to 7. */
export const HiddenFacts = record({
  /** The shop's logo, its name, and its id in the ranking. */
  dptx: flag,
  dpmc: flag,
  dpid: flag,
  /** The seller's credit rating. */
  mjxy: flag,
  /** The shop id by which visitors find its listings. */
  ykjdpid: flag,
  /** The seller's account id. */
  mjid: flag,
  /** The opening date of the shop. */
  kdsj: flag,
});
export type HiddenFacts = Infer<typeof HiddenFacts>;

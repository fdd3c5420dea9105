import { choicesByLabel, type Infer, int, orEmpty, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/** What the account's own domains and auctions can be chosen by: kinds, remarks, groups, suffixes, registrars, … */
export const OwnChoices = record({
  sclx: choicesByLabel,
  sfbz: choicesByLabel,
  fenzu: choicesByLabel,
  ymhz: choicesByLabel,
  ymzcs: choicesByLabel,
  ymzt: choicesByLabel,
  ymmb: choicesByLabel,
});
export type OwnChoices = Infer<typeof OwnChoices>;

export const OwnChoicesAnswer = record({
  xx: orEmpty(OwnChoices),
  ymfz: choicesByLabel,
  /** 1 when others don't see the user's id at auctions. */
  yin: int,
  nk: int,
  xz: text,
});
export type OwnChoicesAnswer = Infer<typeof OwnChoicesAnswer>;

export const getMyBidChoices = call('user_main/v_jj', {
  returnRefusal: true,
  reply: dataOf(OwnChoicesAnswer),
});

export const getMyDomainChoices = call('user_ym/v_ym', {
  returnRefusal: true,
  reply: dataOf(OwnChoicesAnswer),
});

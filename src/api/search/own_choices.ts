import { always, int, labels, type Of, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/** What the account's own domains and auctions can be chosen by: kinds, remarks, groups, suffixes, registrars, … */
export const OwnChoices = record({
  sclx: labels,
  sfbz: labels,
  fenzu: labels,
  ymhz: labels,
  ymzcs: labels,
  ymzt: labels,
  ymmb: labels,
});
export type OwnChoices = Of<typeof OwnChoices>;

export const OwnChoicesAnswer = record({
  xx: always(OwnChoices),
  ymfz: labels,
  /** 1 when others don't see the user's id at auctions. */
  yin: int,
  nk: int,
  xz: text,
});
export type OwnChoicesAnswer = Of<typeof OwnChoicesAnswer>;

export const getMyBidChoices = call('user_main/v_jj', {
  mayRefuse: true,
  reply: dataOf(OwnChoicesAnswer),
});

export const getMyDomainChoices = call('user_ym/v_ym', {
  mayRefuse: true,
  reply: dataOf(OwnChoicesAnswer),
});

import { choicesByLabel, type Infer, int, orEmpty, record, text } from '#/base/record';
import { call } from '../call';
import { dataOrEmpty } from '../replies';

/**
 * The values by which the user's domains and auctions can be filtered: kinds `sclx`, remarks `sfbz`, groups `fenzu`,
 * suffixes `ymhz`, registrars `ymzcs`, states `ymzt` and registrant templates `ymmb`.
 */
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

/** The values for the filters. `ymfz` contains the groups of domains. */
export const OwnChoicesAnswer = record({
  xx: orEmpty(OwnChoices),
  ymfz: choicesByLabel,
  /** 1 if the user's id is hidden from other users in auctions. */
  yin: int,
  nk: int,
  xz: text,
});
export type OwnChoicesAnswer = Infer<typeof OwnChoicesAnswer>;

export const getMyBidChoices = call('user_main/v_jj', {
  returnRefusal: true,
  reply: dataOrEmpty(OwnChoicesAnswer),
});

export const getMyDomainChoices = call('user_ym/v_ym', {
  returnRefusal: true,
  reply: dataOrEmpty(OwnChoicesAnswer),
});

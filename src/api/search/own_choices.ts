import { always, int, labels, type Of, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/** What the account's own domains and auctions can be chosen by: kinds, remarks, groups, suffixes, registrars, … */
export const UserFilterOptions = record({
  sclx: labels,
  sfbz: labels,
  fenzu: labels,
  ymhz: labels,
  ymzcs: labels,
  ymzt: labels,
  ymmb: labels,
});
export type UserFilterOptions = Of<typeof UserFilterOptions>;

export const DomainUserFilterConfigData = record({
  xx: always(UserFilterOptions),
  ymfz: labels,
  /** 1 when others don't see the user's id at auctions. */
  yin: int,
  nk: int,
  xz: text,
});
export type DomainUserFilterConfigData = Of<typeof DomainUserFilterConfigData>;

export const myBidFilterConfig = call('user_main/v_jj', {
  mayRefuse: true,
  reply: dataOf(DomainUserFilterConfigData),
});

export const myDomainFilterConfig = call('user_ym/v_ym', {
  mayRefuse: true,
  reply: dataOf(DomainUserFilterConfigData),
});

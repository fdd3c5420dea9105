import { MyDomainsListData } from '#/api/portfolio/domains';
import { type Of, optional, record, text } from '#/base/record';

export const DomainDetailPageParams = record({
  ym: text,
  /** Its row in the list, to begin with. */
  data: optional(MyDomainsListData),
});
export type DomainDetailPageParams = Of<typeof DomainDetailPageParams>;

import type { MyDomainsListData } from '#/api/portfolio/domains';
import { type Of, record, text } from '#/base/record';

export const DomainDetailPageParams = record({
  ym: text,
  /** Its row in the list, to begin with: only the app hands it over. */
  data: (): MyDomainsListData | undefined => undefined,
});
export type DomainDetailPageParams = Of<typeof DomainDetailPageParams>;

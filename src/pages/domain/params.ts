import type { MyDomain } from '#/api/portfolio/domains';
import { type Infer, record, text } from '#/base/record';

export const DomainDetailParams = record({
  ym: text,
  /** Its row in the list, to begin with: only the app hands it over. */
  data: (): MyDomain | undefined => undefined,
});
export type DomainDetailParams = Infer<typeof DomainDetailParams>;

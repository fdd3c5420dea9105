import type { MyDomain } from '#/api/portfolio/domains';
import { type Infer, record, text } from '#/base/record';

export const DomainDetailParams = record({
  ym: text,
  /** The domain's row in the list. Undefined if a link opened the page. */
  data: (): MyDomain | undefined => undefined,
});
export type DomainDetailParams = Infer<typeof DomainDetailParams>;

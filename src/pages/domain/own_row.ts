import { getMyDomains, type MyDomain } from '#/api/portfolio/domains';
import { isSameDomain } from '#/base/domain_names';
import type { Source } from '#/base/record';
import { allPages, type LoadManner } from '#/state';

/** A domain as a list of the account has it now; `tab` says which list. What a link says of it proves nothing. */
export async function ownRow(ym: string, tab: Source, manner: LoadManner): Promise<MyDomain | undefined> {
  if (!ym) return undefined; // it would ask for all
  const rows = await allPages(getMyDomains.with(manner), { tab, filter: { gjz_cha: ym } }, manner.signal);
  return rows.find((row) => isSameDomain(row.ym, ym));
}

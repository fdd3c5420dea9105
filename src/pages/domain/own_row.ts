import { getMyDomains, type MyDomain } from '#/api/portfolio/domains';
import { isSameDomain } from '#/base/domain_names';
import type { JsonObject } from '#/base/record';
import { loadAllPages, type LoadOptions } from '#/state';

/**
 * Loads the current row of a domain from one of the account's lists. `tab` selects the list. Resolves to undefined if
 * the list doesn't contain the domain.
 * Use this instead of data from a link, which can be wrong.
 */
export async function ownRow(
  ym: string,
  tab: JsonObject,
  options: LoadOptions,
): Promise<MyDomain | undefined> {
  if (!ym) return undefined; // an empty search would load all domains
  const rows = await loadAllPages(
    getMyDomains.with(options),
    { tab, filter: { gjz_cha: ym } },
    options.signal,
  );
  return rows.find((row) => isSameDomain(row.ym, ym));
}

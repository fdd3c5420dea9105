import { getMyDomains, type MyDomain } from '#/api/portfolio/domains';
import { isSameDomain } from '#/base/domain_names';
import type { JsonObject } from '#/base/record';
import { loadAllPages, type LoadOptions } from '#/state';

/** A domain as a list of the account has it now; `tab` says which list. What a link says of it proves nothing. */
export async function ownRow(
  ym: string,
  tab: JsonObject,
  options: LoadOptions,
): Promise<MyDomain | undefined> {
  if (!ym) return undefined; // it would ask for all
  const rows = await loadAllPages(
    getMyDomains.with(options),
    { tab, filter: { gjz_cha: ym } },
    options.signal,
  );
  return rows.find((row) => isSameDomain(row.ym, ym));
}

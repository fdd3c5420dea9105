import { type Infer, record, text } from '#/base/record';
import { uniqueByDomain } from '#/base/unique_by_domain';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { pageOf, ServerAnswer } from '../replies';

/** A domain that the user has added to their favourites at `scsj`. */
export const CollectedDomain = record({ scsj: text, sj: text, ym: text });
export type CollectedDomain = Infer<typeof CollectedDomain>;

/** Returns the domain names of the rows, without duplicates. */
export const collectedNames = (rows: readonly Pick<CollectedDomain, 'ym'>[]): readonly string[] =>
  uniqueByDomain(rows.map(({ ym }) => ym.trim()).filter(Boolean), (name) => name);

/** Returns the user's favourite domains, sorted by the time when they were added. By default the newest come first. */
export const getCollectedDomains = call('user_main/mysc_list', {
  fields: (paging: Pagination, { ascending }: { readonly ascending?: boolean }) => ({
    ...paging,
    order: ascending ? 'asc' : 'desc',
    field: 'scsj',
  }),
  reply: pageOf(CollectedDomain),
});

const removeCollected = call('user_main/mysc_qing', {
  idempotencyKey: 'repeatable',
  fields: (domains: readonly string[]) => indexedFields('ym', domains),
  reply: ServerAnswer.parse,
});

/**
 * Sends no request if the list contains no domain name. Without domain names, the server would remove all favourites.
 */
export async function uncollectDomains(domains: readonly string[]): Promise<ServerAnswer | undefined> {
  const named = domains.filter((domain) => domain.trim());
  return named.length > 0 ? removeCollected(named) : undefined;
}

export const clearCollectedDomains = (): Promise<ServerAnswer> => removeCollected([]);

/** A favourite domain that will be deleted at `scsj`. */
export const CollectedDrop = record({ scsj: text, ym: text });
export type CollectedDrop = Infer<typeof CollectedDrop>;

export const deletionDay = ({ scsj }: Pick<CollectedDrop, 'scsj'>): string =>
  scsj.trim().split(' ')[0] || '--';

export const getCollectedDrops = call('user_main/get_ymsc_list', { reply: pageOf(CollectedDrop) });

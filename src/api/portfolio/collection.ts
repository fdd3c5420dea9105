import { type Infer, record, text } from '#/base/record';
import { uniqueByDomain } from '#/base/unique_by_domain';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { pageOf, ServerAnswer } from '../replies';

/** A domain that the user has put by, at `scsj`. */
export const CollectedDomain = record({ scsj: text, sj: text, ym: text });
export type CollectedDomain = Infer<typeof CollectedDomain>;

/** The names of these rows, each domain once. */
export const collectedNames = (rows: readonly Pick<CollectedDomain, 'ym'>[]): readonly string[] =>
  uniqueByDomain(rows.map(({ ym }) => ym.trim()).filter(Boolean), (name) => name);

/** The domains that the user has put by, in the order of that. */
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

/** Does nothing without the name of a domain: the server would take that for all of them. */
export async function uncollectDomains(domains: readonly string[]): Promise<ServerAnswer | undefined> {
  const named = domains.filter((domain) => domain.trim());
  return named.length > 0 ? removeCollected(named) : undefined;
}

export const clearCollectedDomains = (): Promise<ServerAnswer> => removeCollected([]);

/** A domain about to be deleted, at `scsj`, that the user has put by. */
export const CollectedDrop = record({ scsj: text, ym: text });
export type CollectedDrop = Infer<typeof CollectedDrop>;

export const deletionDay = ({ scsj }: Pick<CollectedDrop, 'scsj'>): string =>
  scsj.trim().split(' ')[0] || '--';

export const getCollectedDrops = call('user_main/get_ymsc_list', { reply: pageOf(CollectedDrop) });

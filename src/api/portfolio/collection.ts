import { type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call, indexed } from '../call';
import { pageOf, RespBase } from '../replies';

/** A domain that the user has put by, at `scsj`. */
export const CollectDomainData = record({ scsj: text, sj: text, ym: text });
export type CollectDomainData = Of<typeof CollectDomainData>;

/** The domains that the user has put by, in the order of that. */
export const getMyCollectDomainList = call('user_main/mysc_list', {
  fields: (paging: Paging, order: 'asc' | 'desc') => ({ ...paging, order, field: 'scsj' }),
  reply: pageOf(CollectDomainData),
});

const remove = call('user_main/mysc_qing', {
  fields: (domains: readonly string[]) => indexed('ym', domains),
  reply: RespBase.of,
});

/** Does nothing without the name of a domain: the server would take that for all of them. */
export async function doCancelMyCollectDomains(domains: readonly string[]): Promise<RespBase | undefined> {
  const named = domains.filter((domain) => domain.trim());
  return named.length > 0 ? remove(named) : undefined;
}

export const doClearMyCollectDomains = (): Promise<RespBase> => remove([]);

/** A domain about to be deleted, at `scsj`, that the user has put by. */
export const YmscData = record({ scsj: text, ym: text });
export type YmscData = Of<typeof YmscData>;

export const displayScsj = ({ scsj }: Pick<YmscData, 'scsj'>): string => scsj.trim().split(' ')[0] || '--';

export const getYmscList = call('user_main/get_ymsc_list', { reply: pageOf(YmscData) });

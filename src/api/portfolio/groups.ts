import { type Choice, type Infer, record, text, texts } from '#/base/record';
import type { RequestOptions } from '#/network/request';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { pageOf, parseBatchAnswer } from '../replies';

/**
 * A group of domains: name `mc`, remark `bz`, sort position `px`. `dp` is "1" if the group is shown in the seller's
 * shop.
 */
export const DomainGroup = record({
  id: text,
  bz: text,
  mc: text,
  sj: text,
  px: text,
  dp: text,
  dptxt: text,
  zt: text,
});
export type DomainGroup = Infer<typeof DomainGroup>;

export const getGroups = call('user_ym/fenzu_list', {
  fields: (paging: Pagination) => ({ ...paging }),
  reply: pageOf(DomainGroup),
});

/** Returns the names of the domains in the group. */
export const getGroupDomains = call('user_ym/get_fzym', {
  canRetry: true,
  fields: (fzid: string) => ({ fzid }),
  reply: (json) => texts(json.data),
});

/** Returns the number of domains in the group. */
export const getGroupSize = call('user_ym/fenzu_ymsl', {
  canRetry: true,
  loading: '',
  fields: (id: string) => ({ id }),
  reply: (json) => text(json.data),
});

export const deleteGroup = call('user_ym/fenzu_del', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

/** Changes a group. Without an id, creates a new group. */
export const saveGroup = call('user_ym/fenzu_edit', {
  idempotencyKey: 'repeatable',
  fields: ({ mc, bz, dp, px, id }: Pick<DomainGroup, 'mc' | 'bz' | 'dp' | 'px'> & { id?: string }) => ({
    mc,
    bz,
    dp,
    px,
    id: id || undefined,
  }),
});

export interface GroupMove {
  readonly domains: readonly string[];
  /**
   * The id of the group whose domains the user has imported into the form. Undefined if the user has imported no group.
   */
  readonly groupId?: string;
  /** The id of the target group. "0" creates a new group with the name `fenzu`. */
  readonly choGroupId: string;
  readonly fenzu?: string;
  /**
   * The list that contains the domains: "0" the account's own domains, "1" the fixed-price listings, "2" the auctions,
   * "3" the backorders.
   */
  readonly fs: string;
}

export const moveToGroup = call('user_ym/fenzu_set', {
  idempotencyKey: 'repeatable',
  fields: ({ domains, groupId = '', choGroupId, fenzu = '', fs }: GroupMove) => ({
    fzid: groupId,
    fzid22: choGroupId,
    fs,
    ...indexedFields('ym', domains),
    fenzu: choGroupId === '0' ? fenzu : '',
  }),
  reply: parseBatchAnswer,
});

const groupsOfDomains = optionsOf('ymfz', { jzjl: '1', fz: '2' });

/** Returns the names of the account's groups by id. */
export async function getGroupNames(options: RequestOptions): Promise<ReadonlyMap<string, string>> {
  return groupNamesOf(await groupsOfDomains.with(options)());
}

/** The id "-" means "no group". */
const groupNamesOf = (groups: readonly Choice[]): ReadonlyMap<string, string> =>
  new Map(
    groups
      .map(({ value, label }) => [value.trim(), label.trim()] as const)
      .filter(([id, name]) => id && id !== '-' && name),
  );

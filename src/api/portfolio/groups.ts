import { Failure } from '#/base/failure';
import { type Choice, type Infer, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { pageOf, parseBatchAnswer } from '../replies';

/** A group of domains: its name `mc`, remark `bz` and place `px`; `dp` is "1" when the seller's page shows it. */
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

/** The names of the group's domains. */
export const getGroupDomains = call('user_ym/get_fzym', {
  fields: (fzid: string) => ({ fzid }),
  reply: (json) => texts(json.data),
});

/** How many domains the group has. */
export const getGroupSize = call('user_ym/fenzu_ymsl', {
  loading: '',
  fields: (id: string) => ({ id }),
  reply: (json) => text(json.data),
});

export const deleteGroup = call('user_ym/fenzu_del', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

/** Without an id it is a new group. */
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

/** Which domains move to which group. */
export interface GroupMove {
  readonly domains: readonly string[];
  /** The group that their names were taken from, if any. */
  readonly groupId?: string;
  /** "0" for a new one with the name `fenzu`. */
  readonly choGroupId: string;
  readonly fenzu?: string;
  /** The list that they stand in: the account's own domains "0", fixed prices "1", auctions "2", reservations "3". */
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

/** The names of the account's groups by their ids. Without them pages just show none. */
export async function getGroupNames(): Promise<ReadonlyMap<string, string>> {
  try {
    return groupNamesOf(await groupsOfDomains());
  } catch (error) {
    if (error instanceof Failure) return new Map();
    throw error;
  }
}

/** "-" stands for no group. */
const groupNamesOf = (groups: readonly Choice[]): ReadonlyMap<string, string> =>
  new Map(
    groups
      .map(({ value, label }) => [value.trim(), label.trim()] as const)
      .filter(([id, name]) => id && id !== '-' && name),
  );

import { type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { optionsOf } from '../options';
import { pageOf } from '../replies';

/** A domain on sale that the user follows: its price `qian`, last changed at `gxsj`, and the seller `uid`. */
export const FollowedListing = record({
  uid: text,
  qian: text,
  ym: text,
  gxsj: text,
  zt: int,
  id: text,
  bz: text,
  zt_txt: text,
  /** "1": the seller stays unnamed. */
  mjid_yin: text,
  /** The seller's shop. */
  dpurl: text,
});
export type FollowedListing = Infer<typeof FollowedListing>;

const hidesSeller = ({ mjid_yin }: Pick<FollowedListing, 'mjid_yin'>): boolean => mjid_yin === '1';
export const sellerId = (row: Pick<FollowedListing, 'uid' | 'mjid_yin'>): string =>
  hidesSeller(row) ? '***' : row.uid;

interface FollowedQuery {
  readonly sou: string;
  readonly zt?: string;
  /** By price. */
  readonly order?: 'asc' | 'desc';
}

/** The listings that the user follows. */
export const getFollowedListings = call('user_ym/ykj_gzlist', {
  fields: (paging: Pagination, { sou, zt, order }: FollowedQuery) => ({
    ...paging,
    sou: sou || undefined,
    zt,
    order,
    field: order && 'qian',
  }),
  reply: pageOf(FollowedListing),
});

/** Their states to choose from. */
export const getFollowedStates = optionsOf('ykjzt', { ykjzt: '1' });

/** Their domains alone. */
export const getFollowedNames = call('user_ym/get_gzym', { reply: ({ data }) => texts(data) });

/** The domains that the user has put by to reserve them, as one text. */
export const getCollectedNames = call('qiang/cha_sc', { reply: ({ data }) => text(data) });

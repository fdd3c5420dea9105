import { type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { optionsOf } from '../options';
import { pageOf } from '../replies';

/** A listing that the user follows: price `qian`, last changed at `gxsj`, and the id `uid` of the seller. */
export const FollowedListing = record({
  uid: text,
  qian: text,
  ym: text,
  gxsj: text,
  zt: int,
  id: text,
  bz: text,
  zt_txt: text,
  /** "1": the seller's id is hidden. */
  mjid_yin: text,
  /** The address of the seller's shop. */
  dpurl: text,
});
export type FollowedListing = Infer<typeof FollowedListing>;

const hidesSeller = ({ mjid_yin }: Pick<FollowedListing, 'mjid_yin'>): boolean => mjid_yin === '1';
export const sellerId = (row: Pick<FollowedListing, 'uid' | 'mjid_yin'>): string =>
  hidesSeller(row) ? '***' : row.uid;

interface FollowedQuery {
  readonly sou: string;
  readonly zt?: string;
  /** Sorts by price, in ascending or descending order. By default, the server chooses the order. */
  readonly order?: 'asc' | 'desc';
}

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

/** Returns the states for the filter of the followed listings. */
export const getFollowedStates = optionsOf('ykjzt', { ykjzt: '1' });

/** Returns only the domain names of the followed listings. */
export const getFollowedNames = call('user_ym/get_gzym', {
  canRetry: true,
  loading: '',
  reply: ({ data }) => texts(data),
});

/** Returns the favourite domains that the user can backorder, as one text with a domain per line. */
export const getCollectedNames = call('qiang/cha_sc', {
  canRetry: true,
  loading: '',
  reply: ({ data }) => text(data),
});

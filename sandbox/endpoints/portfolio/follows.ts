/*
 * Serves the listings that an account follows, and the domains that it has saved, as plain data.
 * Following is recorded on the listing itself, in its `followers` set, so the handlers search all
 * listings for the uid of the account. Filters run first, then sorting, then the page is cut. The
 * remark of a row comes from `account.notes`, which is keyed by domain.
 */
import { byCode, filterRows, matchesWords } from '../../conditions';
import { done, pageOf } from '../../reply';
import { formatTime, type Listing } from '../../world';
import { collectedOf } from '../backorders/backorders';
import type { Endpoint } from '../index';
import { shownName } from '../market/listings';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ykj_gzlist': (world, form, { account }) => {
    const { listings, site } = world;
    const followed = [...listings.values()].filter(({ followers }) => followers.has(account.uid));
    const found = filterRows(followed, form, {
      sou: ({ domain }, words) => matchesWords(domain, words),
      zt: byCode<Listing>({
        0: ({ state }) => state === 'taken off',
        1: ({ state }) => state === 'on sale',
        2: ({ state }) => state === 'sold',
      }),
    });
    // `desc` reverses whatever order exists at this point. With `field` "qian", that puts the
    // highest price first; with any other field, it turns the unsorted order of the listings
    // around.
    if (form.field === 'qian') found.sort((a, b) => a.price - b.price);
    if (form.order === 'desc') found.reverse();
    return pageOf(found, form, (listing) => {
      const { id, domain, seller, price, since, state } = listing;
      return {
        id,
        ym: shownName(listing),
        uid: seller,
        qian: String(price),
        gxsj: formatTime(since),
        ...STATES[state],
        bz: account.notes.get(domain) ?? '',
        mjid_yin: seller % 5 === 0 ? '1' : '0',
        dpurl: `${site.url}shop/${seller}`,
      };
    });
  },

  'qiang/cha_sc': (world, _, { account }) => ({
    ...done,
    data: collectedOf(world, account)
      .map(({ domain }) => domain)
      .join('\n'),
  }),
  /** The domains of all followed listings that are on sale. */
  'user_ym/get_gzym': ({ listings }, _, { account }) => ({
    ...done,
    data: [...listings.values()]
      .filter(({ state, followers }) => state === 'on sale' && followers.has(account.uid))
      .map(({ domain }) => domain),
  }),
};

/**
 * Keep each `zt` equal to the code that selects the same state in the filter of
 * `user_ym/ykj_gzlist`.
 */
const STATES = {
  'taken off': { zt: 0, zt_txt: '已下架' },
  'on sale': { zt: 1, zt_txt: '出售中' },
  sold: { zt: 2, zt_txt: '已售出' },
} as const;

import { aboutNames, coded, type Conditions, days, fitting, numbers } from '../conditions';
import { pageOf } from '../reply';
import { DAY, day, type Listing, time, type World } from '../world';
import type { Endpoint } from './index';

/** What the user sells, by `fs`, with the words for it. */
const STATES = {
  0: ['on sale', '出售中'],
  2: ['taken off', '已下架'],
  1: ['sold', '已售出'],
} as const;

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ykj_list': (world, form, { account }) => {
    const fs = Number(form.fs) as keyof typeof STATES;
    const [wanted, label] = STATES[fs];
    const mine = [...world.listings.values()].filter(
      ({ seller, state }) => seller === account.uid && state === wanted,
    );
    const found = fitting(mine, form, conditionsOf(world));
    if (form.field) found.sort((a, b) => (a.price - b.price) * (form.order === 'desc' ? -1 : 1));
    return pageOf(found, form, (listing) => {
      const { id, domain, price, about, since, until, sold, buyer } = listing;
      return {
        id,
        ym: domain,
        qian: String(price),
        wtqian: String(price),
        bz: about,
        zt: String(fs),
        zt_txt: label,
        dqsj: day(world.domains.get(domain)?.expires),
        gxsj: time(since),
        sj: time(since),
        jssj: time(sold ?? until),
        mj_sj: sold ? time(sold) : '',
        mj_uid: buyer ? String(buyer) : '',
        dx_uid: '0',
        dx_fs: id % 10 === 0 ? '2' : '0',
      };
    });
  },
};

const conditionsOf = (world: World): Conditions<Listing> => ({
  ...aboutNames(({ domain }) => domain),
  ...numbers('jg', ({ price }) => price),
  ...days('dqsj', ({ domain }) => world.domains.get(domain)!.expires),
  ...days('mjsj', ({ sold }) => sold ?? 0),
  ...days('gxsj', ({ since }) => since),
  /** Within a week of the last time it takes points to publish it anew. */
  ifgx: coded({
    1: ({ since }) => Date.now() - since >= 7 * DAY,
    0: ({ since }) => Date.now() - since < 7 * DAY,
  }),
  dx_fs: coded({ 2: ({ id }) => id % 10 === 0 }),
  /** The day of the sale. */
  oksj: ({ sold }, value) => !!sold && day(sold) === value,
});

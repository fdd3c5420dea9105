import { done } from '../../reply';
import { type Account, formatDay, type World } from '../../world';
import { isRunning, takesPart } from '../auctions';
import type { Endpoint, OpenEndpoint } from '../index';

/**
 * For each market, a function that counts the user's backorders, auctions or listings. The keys are the markets: 1
 * backorders, 2 auctions, 3 listings at fixed prices.
 */
const COUNTS: Readonly<Record<string, (world: World, account: Account) => object>> = {
  1: ({ backorders }, { uid }) => {
    const mine = [...backorders.values()].filter((order) => order.uid === uid);
    const caught = mine.filter(({ state }) => state === 'caught').length;
    return { yd: mine.filter(({ state }) => state === 'waiting').length, yddb: caught };
  },
  2: ({ auctions }, account) => {
    const mine = [...auctions.values()].filter((auction) => takesPart(auction, account));
    const running = mine.filter(isRunning).length;
    return { jj: running, jjjs: mine.length - running };
  },
  3: ({ listings }, { uid }) => {
    const mine = [...listings.values()].filter(({ seller }) => seller === uid);
    const count = (wanted: string) => mine.filter(({ state }) => state === wanted).length;
    return { csz: count('on sale'), csok: count('sold') };
  },
};

/** The most popular domains: the next ones to be deleted, and the auctions with the most bids. */
const hottest = ({ drops, auctions }: World) => ({
  yd: [...drops.values()]
    .filter(({ at }) => at > Date.now())
    .sort((a, b) => a.at - b.at)
    .slice(0, 8)
    .map(({ domain }) => domain),
  jj: [...auctions.values()]
    .filter(({ ends }) => ends > Date.now())
    .sort((a, b) => b.bids.length - a.bids.length)
    .slice(0, 8)
    .map(({ id, domain, ends, bids, start }) => ({
      id: String(id),
      ym: domain,
      jssj: formatDay(ends),
      qian: String(bids.at(-1)?.price ?? start),
      zcs_bf: String(bids.length),
    })),
});

const QUICK = {
  三数字: 'ymgc=1&ymcd_1=3&ymcd_2=3',
  双拼: 'ymgc=2&ymcd_1=6',
  五折区: `gjz_cha=${encodeURIComponent(encodeURIComponent('折'))}`,
  万元精品: 'jg_1=10000',
  COM: 'ymhz=com',
};

const ORDERS = { '': '默认排序', '1': '价格从低到高', '2': '价格从高到低' };

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'app/hot_ydjj': (world) => ({ ...done, data: hottest(world) }),
  /**
   * Returns the sort orders of a list. If `type` starts with "kscx", returns predefined searches instead. The
   * conditions of a search are a query string.
   */
  'app/get_formjson': (_, { type = '' }) => ({
    ...done,
    data: type.startsWith('kscx')
      ? Object.entries(QUICK).map(([label, conditions]) => ({ [label]: conditions }))
      : Object.entries(ORDERS).map(([code, label]) => ({ [code]: label })),
  }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** A notice about special offers. Apps show each notice once. Here the notice is empty, so apps show nothing. */
  'user_main/tanxiaoxi': () => ({ ...done, data: { id: '', bt: '', nr: '', sj: '' } }),
  'user_main/ym_count': (world, { fs = '' }, { account }) => ({ ...done, data: COUNTS[fs]!(world, account) }),
};

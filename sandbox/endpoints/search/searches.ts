import { filterRows, oneOf } from '../../conditions';
import { done, type Form, pageOf, refused, type Reply } from '../../reply';
import { type Account, formatTime, type SavedSearch, type World } from '../../world';
import type { Endpoint } from '../index';

type Market = SavedSearch['market'];

const saved = ({ searches }: Account, of: Market): Reply => ({
  ...done,
  data: searches
    .filter(({ market }) => market === of)
    .map(({ id, name, conditions }) => ({ id, mc: name, nr: conditions })),
});

/** Saves a search. If the name is taken, the request needs `fg`: 1 replaces the old search, 2 keeps both. */
function save(world: World, { searches }: Account, market: Market, { diyname, fg, ...form }: Form): Reply {
  if (!diyname) return refused('请输入保存名称');
  const old = searches.findIndex((search) => search.market === market && search.name === diyname);
  if (old >= 0 && !fg) return refused(`“${diyname}”已存在，是否覆盖？`, -2);
  const conditions = Object.entries(form).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  const search = { id: world.newId(), market, name: diyname, conditions: conditions.join('&') };
  if (fg === '1' && old >= 0) searches[old] = search;
  else searches.unshift(search);
  return { ...done, msg: '保存成功' };
}

/** The code and the label of each market. */
const MARKETS = { drops: [1, '域名查询'], listings: [2, '一口价'], auctions: [3, '竞价'] } as const;

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'newcha/diy_get': (_, __, { account }) => saved(account, 'drops'),
  'p/diy_get': (_, __, { account }) => saved(account, 'auctions'),
  'ykj/diy_get': (_, __, { account }) => saved(account, 'listings'),

  'newcha/diy_add': (world, form, { account }) => save(world, account, 'drops', form),
  'p/diy_add': (world, form, { account }) => save(world, account, 'auctions', form),
  'ykj/diy_add': (world, form, { account }) => save(world, account, 'listings', form),

  'user_main/mysz_list': (_, form, { account: { uid, searches } }) => {
    const found = filterRows(searches, form, { lx: oneOf(({ market }) => MARKETS[market][0]) });
    return pageOf(found, form, ({ id, market, name, conditions }) => {
      const [lx, lx_txt] = MARKETS[market];
      return { id, uid, lx, lx_txt, mc: name, nr: conditions, sj: formatTime(Date.now() - id * 9e6) };
    });
  },
  'user_main/mysz_del': (_, { id }, { account: { searches } }) => {
    const place = searches.findIndex((search) => String(search.id) === id);
    if (place < 0) return refused('设置不存在');
    searches.splice(place, 1);
    return { ...done, msg: '删除成功' };
  },
};

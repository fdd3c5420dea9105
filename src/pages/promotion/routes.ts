import { type Key, keys, link, maybe, nothing } from '#/navigation';

// --- Statistics and recommended places ---

export const domainSellStatistics = link(
  '/app/user/domain/sell_statistics',
  () => import('./sell_statistics_page'),
  nothing,
);
const recommend = () => import('./want_recommend_page');
export const wantRecommend = link('/app/user/domain/want_recommend', recommend, nothing);
/** Its other address. */
export const getRecommend = link('/app/user/get_recommend', recommend, nothing);

// --- Sale pages ---

export const domainSellPageList = link(
  '/app/user/domain/sell_page/list',
  () => import('./sell_page_list_page'),
  nothing,
);
/** Without an id it makes a new one. */
export const domainSellPageEdit = link(
  '/app/user/domain/sell_page/edit',
  () => import('./sell_page_edit_page'),
  keys({ id: maybe }),
);
export const domainSellPageSet = link(
  '/app/user/domain/sell_page/set',
  () => import('./sell_page_set_page'),
  nothing,
);

// --- The sellers' contest ---

export const supreme = link(
  '/app/user/domain_price/supreme/supreme',
  () => import('./supreme_page'),
  nothing,
);
const kind: Key<'expense' | 'sale'> = {
  read: (found) => (found === 'sale' || found === '销售' ? 'sale' : 'expense'),
  write: (value) => (value === 'sale' ? value : null),
};
/** Of the month `riqi`, or from day to day: `sjfw`. */
export const supremeDetail = link(
  '/app/user/domain_price/supreme/detail',
  () => import('./supreme_detail_page'),
  keys({ type: kind, riqi: maybe, sjfw: maybe }),
);
export const supremeActivityIntro = link(
  '/app/user/domain_price/supreme/intro',
  () => import('./supreme_activity_intro_page'),
  nothing,
);

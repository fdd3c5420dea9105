import { type Key, keys, link, maybe, nothing } from '#/navigation';
import { soon } from '../start/routes';

// --- Statistics and recommended places ---

export const domainSellStatistics = link('/app/user/domain/sell_statistics', soon, nothing);
export const wantRecommend = link('/app/user/domain/want_recommend', soon, nothing);
export const getRecommend = link('/app/user/get_recommend', soon, nothing);

// --- Sale pages ---

export const domainSellPageList = link('/app/user/domain/sell_page/list', soon, nothing);
/** Without an id it makes a new one. */
export const domainSellPageEdit = link('/app/user/domain/sell_page/edit', soon, keys({ id: maybe }));
export const domainSellPageSet = link('/app/user/domain/sell_page/set', soon, nothing);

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

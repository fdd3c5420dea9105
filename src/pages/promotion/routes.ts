import { type Key, keys, link, maybe, nothing } from '#/navigation';

// --- Statistics and recommended places ---

export const salesStatistics = link(
  '/app/user/domain/sell_statistics',
  () => import('./sales_statistics_page'),
  nothing,
);
const recommend = () => import('./recommended_places_page');
export const recommendedPlaces = link('/app/user/domain/want_recommend', recommend, nothing);
/** Its other address. */
export const recommendedPlacesAlias = link('/app/user/get_recommend', recommend, nothing);

// --- Sale pages ---

export const salePageList = link(
  '/app/user/domain/sell_page/list',
  () => import('./sale_page_list_page'),
  nothing,
);
/** Without an id it makes a new one. */
export const salePageEdit = link(
  '/app/user/domain/sell_page/edit',
  () => import('./sale_page_edit_page'),
  keys({ id: maybe }),
);
export const salePageSettings = link(
  '/app/user/domain/sell_page/set',
  () => import('./sale_page_settings_page'),
  nothing,
);

// --- The sellers' contest ---

export const contest = link(
  '/app/user/domain_price/supreme/supreme',
  () => import('./contest_page'),
  nothing,
);
const kind: Key<'expense' | 'sale'> = {
  read: (found) => (found === 'sale' || found === '销售' ? 'sale' : 'expense'),
  write: (value) => (value === 'sale' ? value : null),
};
/** Of the month `riqi`, or from day to day: `sjfw`. */
export const contestDetail = link(
  '/app/user/domain_price/supreme/detail',
  () => import('./contest_detail_page'),
  keys({ type: kind, riqi: maybe, sjfw: maybe }),
);
export const contestRules = link(
  '/app/user/domain_price/supreme/intro',
  () => import('./contest_rules_page'),
  nothing,
);

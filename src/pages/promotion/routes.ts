import { linkRoute, namedParams, noParams, optionalText, type ParamCodec } from '#/navigation';

// --- Statistics and recommended places ---

export const salesStatistics = linkRoute(
  '/app/user/domain/sell_statistics',
  () => import('./sales_statistics_page'),
  noParams,
);
const recommend = () => import('./recommended_places_page');
export const recommendedPlaces = linkRoute('/app/user/domain/want_recommend', recommend, noParams);
/** A second address for the page of `recommendedPlaces`. */
export const recommendedPlacesAlias = linkRoute('/app/user/get_recommend', recommend, noParams);

// --- Sale pages ---

export const salePageList = linkRoute(
  '/app/user/domain/sell_page/list',
  () => import('./sale_page_list_page'),
  noParams,
);
/** Without an id, the page creates a new template. */
export const salePageEdit = linkRoute(
  '/app/user/domain/sell_page/edit',
  () => import('./sale_page_edit_page'),
  namedParams({ id: optionalText }),
);
export const salePageSettings = linkRoute(
  '/app/user/domain/sell_page/set',
  () => import('./sale_page_settings_page'),
  noParams,
);

// --- The sellers' contest ---

export const contest = linkRoute(
  '/app/user/domain_price/supreme/supreme',
  () => import('./contest_page'),
  noParams,
);
const kind: ParamCodec<'expense' | 'sale'> = {
  read: (found) => (found === 'sale' || found === '销售' ? 'sale' : 'expense'),
  write: (value) => (value === 'sale' ? value : null),
};
/** `riqi` is a month, such as "2026-03". `sjfw` is a range of days, such as "2026-03-01_2026-03-15". */
export const contestDetail = linkRoute(
  '/app/user/domain_price/supreme/detail',
  () => import('./contest_detail_page'),
  namedParams({ type: kind, riqi: optionalText, sjfw: optionalText }),
);
export const contestRules = linkRoute(
  '/app/user/domain_price/supreme/intro',
  () => import('./contest_rules_page'),
  noParams,
);

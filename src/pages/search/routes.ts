import { type FilterType, filterTypeNumber, filterTypeOf } from '#/base/filter_type';
import { data, json, type Key, keys, link, maybe, nothing } from '#/navigation';

const params = () => import('./params');

const filterType: Key<FilterType> = {
  read: (found) => filterTypeOf(found ?? ''),
  write: (type) => (type === 'rush' ? null : String(filterTypeNumber(type))),
};
/** Hands back what the user has set. With `isBackJump` "1" it stays open, and shows above it what it finds. */
export const advancedFilter = link(
  '/app/domain/advanced_filter',
  () => import('./advanced_filter_page'),
  keys({
    type: filterType,
    filterParams: json(() => import('#/base/filter_params'), 'FilterMap'),
    isBackJump: maybe,
    status: maybe,
  }),
);
export const domainSearch = link(
  '/app/user/domain/search',
  () => import('./domain_search_page'),
  data(json(params, 'DomainSearchParams')),
);
export const savedSearchManage = link(
  '/app/user/domain/query_manage',
  () => import('./saved_search_manage_page'),
  nothing,
);

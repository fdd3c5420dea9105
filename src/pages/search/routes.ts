import { type FilterType, filterTypeNumber, filterTypeOf } from '#/base/filter/filter_type';
import {
  json,
  linkRoute,
  namedParams,
  noParams,
  optionalText,
  type ParamCodec,
  recordParam,
} from '#/navigation';

const params = () => import('./params');

const filterType: ParamCodec<FilterType> = {
  read: (found) => filterTypeOf(found ?? ''),
  write: (type) => (type === 'rush' ? null : String(filterTypeNumber(type))),
};
/**
 * Returns the conditions that the user has set. If `isBackJump` is "1", the page stays open instead, and the results
 * open on top of it.
 */
export const advancedFilter = linkRoute(
  '/app/domain/advanced_filter',
  () => import('./advanced_filter_page'),
  namedParams({
    type: filterType,
    filterParams: json(() => import('#/base/filter/filter_params'), 'FilterMap'),
    isBackJump: optionalText,
    status: optionalText,
  }),
);
export const domainSearch = linkRoute(
  '/app/user/domain/search',
  () => import('./domain_search_page'),
  recordParam(params, 'DomainSearchParams'),
);
export const savedSearchManage = linkRoute(
  '/app/user/domain/query_manage',
  () => import('./saved_search_manage_page'),
  noParams,
);

import { data, json, link, nothing } from '#/navigation';
import { soon } from '../unknown/routes';

export const drMainList = link('/app/domain_rush/main_list', soon, nothing);
export const drAllDomains = link(
  '/app/domain_rush/all_domains',
  soon,
  data(json(() => import('#/base/filter_params'), 'DomainAllListPageParams')),
);
export const drReserveList = link('/app/domain_rush/reserve_list', soon, nothing);

import { data, json, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

export const dbMainList = link('/app/domain_bidding/main_list', soon, nothing);
export const dbAllDomains = link(
  '/app/domain_bidding/all_domains',
  soon,
  data(json(() => import('#/base/filter_params'), 'DomainAllListPageParams')),
);
/** An auction by its id. */
export const biddingDetail = link('/app/domain_bidding/detail', soon, data(text));
export const rankingList = link('/app/user/rankingList', soon, nothing);

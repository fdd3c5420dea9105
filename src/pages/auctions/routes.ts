import { data, json, link, nothing, text } from '#/navigation';

export const dbMainList = link('/app/domain_bidding/main_list', () => import('./main_list_page'), nothing);
export const dbAllDomains = link(
  '/app/domain_bidding/all_domains',
  () => import('./all_domains_page'),
  data(json(() => import('#/base/filter_params'), 'DomainAllListPageParams')),
);
/** An auction by its id, or by its domain. */
export const biddingDetail = link('/app/domain_bidding/detail', () => import('./detail_page'), data(text));
export const rankingList = link('/app/user/rankingList', () => import('./ranking_list_page'), nothing);

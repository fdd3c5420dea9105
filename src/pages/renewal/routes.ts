import { dataParam, domains, internalRoute, linkRoute, noParams, recordParam } from '#/navigation';

const params = () => import('./params');

export const renewDomain = linkRoute(
  '/app/user/domain/renew_domain',
  () => import('./renew_domain_page'),
  dataParam(domains),
);
export const renewCheck = linkRoute(
  '/app/user/domain/renew/check',
  () => import('./renew_check_page'),
  recordParam(params, 'RenewCheckParams'),
);
export const renewResult = internalRoute(
  '/app/user/domain/renew/result',
  () => import('./renew_result_page'),
);
export const renewList = linkRoute(
  '/app/user/domain/renew_list',
  () => import('./renew_list_page'),
  noParams,
);
export const abandonRenew = linkRoute(
  '/app/user/domain/abandon_renew',
  () => import('./abandon_renew_page'),
  dataParam(domains),
);

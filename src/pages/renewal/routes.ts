import { app, args, data, domains, link, nothing } from '#/navigation';

const params = () => import('./params');

export const renewDomain = link(
  '/app/user/domain/renew_domain',
  () => import('./renew_domain_page'),
  data(domains),
);
export const renewCheck = link(
  '/app/user/domain/renew/check',
  () => import('./renew_check_page'),
  args(params, 'RenewCheckParams'),
);
export const renewResult = app('/app/user/domain/renew/result', () => import('./renew_result_page'));
export const renewList = link('/app/user/domain/renew_list', () => import('./renew_list_page'), nothing);
export const abandonRenew = link(
  '/app/user/domain/abandon_renew',
  () => import('./abandon_renew_page'),
  data(domains),
);

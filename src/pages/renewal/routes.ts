import { app, data, domains, json, link, nothing } from '#/navigation';
import { soon } from '../start/routes';
import type { DomainRenewResultParams } from './params';

const params = () => import('./params');

export const renewDomain = link('/app/user/domain/renew_domain', soon, data(domains));
export const domainRenewCheck = link(
  '/app/user/domain/renew/check',
  soon,
  data(json(params, 'DomainOutOrRenewVerifyPageParams')),
);
export const domainRenewResult = app('/app/user/domain/renew/result', soon<void, DomainRenewResultParams>);
export const renewList = link('/app/user/domain/renew_list', soon, nothing);
export const abandonRenew = link('/app/user/domain/abandon_renew', soon, data(domains));

import { app, data, domains, json, link, nothing } from '#/navigation';
import { soon } from '../start/routes';
import type { DomainIntoResultParams } from './params';

const params = () => import('./params');

// --- In ---

export const domainInto = link('/app/user/domain/into', soon, data(json(params, 'DomainIntoPageParams')));
export const domainIntoVerify = link(
  '/app/user/domain/into_verify',
  soon,
  data(json(params, 'DomainIntoVerifyParams')),
);
export const domainIntoResult = app('/app/user/domain/into_result', soon<void, DomainIntoResultParams>);
export const domainIntoList = link('/app/user/domain/into_list', soon, nothing);

// --- Out ---

export const domainOut = link('/app/user/domain/out', soon, data(json(params, 'DomainOutPageParams')));
export const domainOutCheck = link(
  '/app/user/domain/out/check',
  soon,
  data(json(() => import('../renewal/params'), 'DomainOutOrRenewVerifyPageParams')),
);
export const domainOutList = link('/app/user/domain/out_list', soon, nothing);
export const domainRegistrarManage = link('/app/user/domain/registrar_manage', soon, nothing);

// --- Traded here, registered elsewhere ---

export const domainEntry = link('/app/user/domain/entry', soon, data(domains));
export const domainEntryVerify = link(
  '/app/user/domain/entry_verify',
  soon,
  data(json(params, 'DomainEntryVerifyPageParams')),
);
export const domainEntryList = link('/app/user/domain/entry_list', soon, nothing);
export const domainEntryListDetail = link(
  '/app/user/domain/entry_list_detail',
  soon,
  data(json(() => import('#/api/transfers/entry'), 'RespEntryListData')),
);

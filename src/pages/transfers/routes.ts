import type { RespEntryListData } from '#/api/transfers/entry';
import { app, data, domains, inPart, json, link, nothing } from '#/navigation';
import type { DomainOutOrRenewVerifyPageParams } from '../renewal/params';
import { soon } from '../start/routes';
import type {
  DomainEntryVerifyPageParams,
  DomainIntoPageParams,
  DomainIntoResultParams,
  DomainIntoVerifyParams,
} from './params';

const params = () => import('./params');

// --- In ---

/** Behind a domain may stand the code that lets it be moved: that is written nowhere. */
const domainsAlone = ({ domains: lines, ...more }: DomainIntoPageParams): DomainIntoPageParams => ({
  domains: lines.map((line) => line.split(/[|｜]/)[0]!.trim()),
  ...more,
});
export const domainInto = link(
  '/app/user/domain/into',
  soon,
  data(inPart(json(params, 'DomainIntoPageParams'), domainsAlone)),
);
export const domainIntoVerify = app('/app/user/domain/into_verify', soon<void, DomainIntoVerifyParams>);
export const domainIntoResult = app('/app/user/domain/into_result', soon<void, DomainIntoResultParams>);
export const domainIntoList = link('/app/user/domain/into_list', soon, nothing);

// --- Out ---

export const domainOut = link('/app/user/domain/out', soon, data(json(params, 'DomainOutPageParams')));
export const domainOutCheck = app('/app/user/domain/out/check', soon<void, DomainOutOrRenewVerifyPageParams>);
export const domainOutList = link('/app/user/domain/out_list', soon, nothing);
export const domainRegistrarManage = link('/app/user/domain/registrar_manage', soon, nothing);

// --- Traded here, registered elsewhere ---

export const domainEntry = link('/app/user/domain/entry', soon, data(domains));
export const domainEntryVerify = app(
  '/app/user/domain/entry_verify',
  soon<void, DomainEntryVerifyPageParams>,
);
export const domainEntryList = link('/app/user/domain/entry_list', soon, nothing);
export const domainEntryListDetail = app('/app/user/domain/entry_list_detail', soon<void, RespEntryListData>);

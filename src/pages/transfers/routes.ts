import { app, data, domains, inPart, json, link, nothing } from '#/navigation';
import type { DomainIntoPageParams } from './params';

const params = () => import('./params');

// --- In ---

/** Behind a domain may stand the code that lets it be moved: that is written nowhere. */
const domainsAlone = ({ domains: lines, ...more }: DomainIntoPageParams): DomainIntoPageParams => ({
  domains: lines.map((line) => line.split(/[|｜]/)[0]!.trim()),
  ...more,
});
export const domainInto = link(
  '/app/user/domain/into',
  () => import('./domain_into_page'),
  data(inPart(json(params, 'DomainIntoPageParams'), domainsAlone)),
);
export const domainIntoVerify = app(
  '/app/user/domain/into_verify',
  () => import('./domain_into_verify_page'),
);
export const domainIntoResult = app(
  '/app/user/domain/into_result',
  () => import('./domain_into_result_page'),
);
export const domainIntoList = link(
  '/app/user/domain/into_list',
  () => import('./domain_into_list_page'),
  nothing,
);

// --- Out ---

export const domainOut = link(
  '/app/user/domain/out',
  () => import('./domain_out_page'),
  data(json(params, 'DomainOutPageParams')),
);
export const domainOutCheck = app('/app/user/domain/out/check', () => import('./domain_out_check_page'));
export const domainOutList = link(
  '/app/user/domain/out_list',
  () => import('./domain_out_list_page'),
  nothing,
);
export const domainRegistrarManage = link(
  '/app/user/domain/registrar_manage',
  () => import('./domain_registrar_manage_page'),
  nothing,
);

// --- Traded here, registered elsewhere ---

export const domainEntry = link('/app/user/domain/entry', () => import('./domain_entry_page'), data(domains));
export const domainEntryVerify = app(
  '/app/user/domain/entry_verify',
  () => import('./domain_entry_verify_page'),
);
export const domainEntryList = link(
  '/app/user/domain/entry_list',
  () => import('./domain_entry_list_page'),
  nothing,
);
export const domainEntryListDetail = app(
  '/app/user/domain/entry_list_detail',
  () => import('./domain_entry_list_detail_page'),
);

import { app, data, domains, inPart, json, link, nothing } from '#/navigation';
import type { TransferInParams } from './params';

const params = () => import('./params');

// --- In ---

/** Behind a domain may stand the code that lets it be moved: that is written nowhere. */
const domainsAlone = ({ domains: lines, ...more }: TransferInParams): TransferInParams => ({
  domains: lines.map((line) => line.split(/[|｜]/)[0]!.trim()),
  ...more,
});
export const transferIn = link(
  '/app/user/domain/into',
  () => import('./transfer_in_page'),
  data(inPart(json(params, 'TransferInParams'), domainsAlone)),
);
export const transferInCheck = app('/app/user/domain/into_verify', () => import('./transfer_in_check_page'));
export const transferInResult = app(
  '/app/user/domain/into_result',
  () => import('./transfer_in_result_page'),
);
export const transferInList = link(
  '/app/user/domain/into_list',
  () => import('./transfer_in_list_page'),
  nothing,
);

// --- Out ---

export const transferOut = link(
  '/app/user/domain/out',
  () => import('./transfer_out_page'),
  data(json(params, 'TransferOutParams')),
);
export const transferOutCheck = app('/app/user/domain/out/check', () => import('./transfer_out_check_page'));
export const transferOutList = link(
  '/app/user/domain/out_list',
  () => import('./transfer_out_list_page'),
  nothing,
);
export const registrarAccountManage = link(
  '/app/user/domain/registrar_manage',
  () => import('./registrar_account_manage_page'),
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
export const domainEntryDetail = app(
  '/app/user/domain/entry_list_detail',
  () => import('./domain_entry_detail_page'),
);

/*
 * Declares the addresses of the transfer pages and how each page gets its parameters. Every page
 * is given as a function with a dynamic import, so its code is loaded only when the function is
 * called. Routes made with `linkRoute` also describe their parameters, while those made with
 * `internalRoute` give only an address and a page.
 */
import { dataParam, domains, internalRoute, linkRoute, noParams, recordParam } from '#/navigation';
import type { TransferInParams } from './params';

/**
 * A function, so that the module isn't loaded together with this route table. The import at the
 * top is only a type and loads nothing.
 */
const params = () => import('./params');

// --- Transfers in ---

/** Removes the transfer codes from the lines. They are secret, so the address must not contain them. */
const domainsAlone = ({ domains: lines, ...more }: TransferInParams): TransferInParams => ({
  domains: lines.map((line) => line.split(/[|｜]/)[0]!.trim()),
  ...more,
});
/**
 * With `domainsAlone`, the line "abc.com|123456" becomes "abc.com". The full-width bar "｜"
 * separates as well, and a line without a bar is only trimmed. The other parameters pass through
 * unchanged.
 */
export const transferIn = linkRoute(
  '/app/user/domain/into',
  () => import('./transfer_in_page'),
  recordParam(params, 'TransferInParams', domainsAlone),
);
export const transferInCheck = internalRoute(
  '/app/user/domain/into_verify',
  () => import('./transfer_in_check_page'),
);
export const transferInResult = internalRoute(
  '/app/user/domain/into_result',
  () => import('./transfer_in_result_page'),
);
export const transferInList = linkRoute(
  '/app/user/domain/into_list',
  () => import('./transfer_in_list_page'),
  noParams,
);

// --- Transfers out ---

export const transferOut = linkRoute(
  '/app/user/domain/out',
  () => import('./transfer_out_page'),
  recordParam(params, 'TransferOutParams'),
);
export const transferOutCheck = internalRoute(
  '/app/user/domain/out/check',
  () => import('./transfer_out_check_page'),
);
export const transferOutList = linkRoute(
  '/app/user/domain/out_list',
  () => import('./transfer_out_list_page'),
  noParams,
);
export const registrarAccountManage = linkRoute(
  '/app/user/domain/registrar_manage',
  () => import('./registrar_account_manage_page'),
  noParams,
);

// --- Domains that are traded here, but stay at another registrar ---

export const domainEntry = linkRoute(
  '/app/user/domain/entry',
  () => import('./domain_entry_page'),
  dataParam(domains),
);
/**
 * This page has no description of its parameters, unlike `domainEntry` above, which describes them
 * with `dataParam(domains)`.
 */
export const domainEntryVerify = internalRoute(
  '/app/user/domain/entry_verify',
  () => import('./domain_entry_verify_page'),
);
export const domainEntryList = linkRoute(
  '/app/user/domain/entry_list',
  () => import('./domain_entry_list_page'),
  noParams,
);
export const domainEntryDetail = internalRoute(
  '/app/user/domain/entry_list_detail',
  () => import('./domain_entry_detail_page'),
);

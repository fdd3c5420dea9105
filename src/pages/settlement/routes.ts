import { keys, link, maybe, nothing, oneOf, text } from '#/navigation';

const records = () => import('./settlement_records_page');

/** Of the domain `ym`, or of all. */
export const settlementList = link(
  '/app/user/account/settlement_list',
  () => import('./settlement_list_page'),
  keys({ ym: maybe }),
);
export const settlementRecords = link('/app/user/account/settlement_records', records, nothing);
export const svSettlementCenter = link(
  '/app/user/account/sv_settlement_center',
  () => import('./sv_settlement_center_page'),
  nothing,
);
/** Hands back the chosen orders, and what they come to. */
export const svSettlementOrderSelect = link(
  '/app/user/account/sv_settlement_order_select',
  () => import('./sv_settlement_order_select_page'),
  keys({ jsyebt: text, method: text, huilv: text }),
);
export const svSettlementRecords = link('/app/user/account/sv_settlement_records', records, nothing);
export const svSettlementBankAccounts = link(
  '/app/user/account/sv_settlement_bank_accounts',
  () => import('./sv_settlement_bank_accounts_page'),
  nothing,
);
// These hand back true when something has changed, or may have.
/** "bc" completes an account, "ct" sends it again. */
export const svSettlementBankAccountEdit = link(
  '/app/user/account/sv_settlement_bank_account_edit',
  () => import('./sv_settlement_bank_account_edit_page'),
  keys({ id: maybe, mode: oneOf('add', 'bc', 'ct'), source: maybe }),
);
export const svSettlementCryptoBind = link(
  '/app/user/account/sv_settlement_crypto_bind',
  () => import('./sv_settlement_crypto_bind_page'),
  nothing,
);
export const bindHLAccount = link(
  '/app/user/account/bind_hl_account',
  () => import('./bind_hl_account_page'),
  nothing,
);

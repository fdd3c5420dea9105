import { keys, link, maybe, nothing, oneOf, text } from '#/navigation';

const records = () => import('./settlement_records_page');

/** Of the domain `ym`, or of all. */
export const settlementList = link(
  '/app/user/account/settlement_list',
  () => import('./settlement_list_page'),
  keys({ ym: maybe }),
);
export const settlementRecords = link('/app/user/account/settlement_records', records, nothing);
export const settlementCenter = link(
  '/app/user/account/sv_settlement_center',
  () => import('./settlement_center_page'),
  nothing,
);
/** Hands back the chosen orders, and what they come to. */
export const settlementOrderSelect = link(
  '/app/user/account/sv_settlement_order_select',
  () => import('./settlement_order_select_page'),
  keys({ jsyebt: text, method: text, huilv: text }),
);
export const sorviSettlementRecords = link('/app/user/account/sv_settlement_records', records, nothing);
export const bankAccountList = link(
  '/app/user/account/sv_settlement_bank_accounts',
  () => import('./bank_account_list_page'),
  nothing,
);
// These hand back true when something has changed, or may have.
/** "bc" completes an account, "ct" sends it again. */
export const bankAccountEdit = link(
  '/app/user/account/sv_settlement_bank_account_edit',
  () => import('./bank_account_edit_page'),
  keys({ id: maybe, mode: oneOf('add', 'bc', 'ct'), source: maybe }),
);
export const cryptoWalletBind = link(
  '/app/user/account/sv_settlement_crypto_bind',
  () => import('./crypto_wallet_bind_page'),
  nothing,
);
export const hanloAccountBind = link(
  '/app/user/account/bind_hl_account',
  () => import('./hanlo_account_bind_page'),
  nothing,
);

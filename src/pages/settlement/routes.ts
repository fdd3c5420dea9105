import { linkRoute, namedParams, noParams, oneOf, optionalText, text } from '#/navigation';

const records = () => import('./settlement_records_page');

/** If `ym` is a domain, the page shows only the orders for this domain. By default it shows all orders. */
export const settlementList = linkRoute(
  '/app/user/account/settlement_list',
  () => import('./settlement_list_page'),
  namedParams({ ym: optionalText }),
);
export const settlementRecords = linkRoute('/app/user/account/settlement_records', records, noParams);
export const settlementCenter = linkRoute(
  '/app/user/account/sv_settlement_center',
  () => import('./settlement_center_page'),
  noParams,
);
/** The page returns the selected orders and their total. */
export const settlementOrderSelect = linkRoute(
  '/app/user/account/sv_settlement_order_select',
  () => import('./settlement_order_select_page'),
  namedParams({ jsyebt: text, method: text, huilv: text }),
);
export const sorviSettlementRecords = linkRoute('/app/user/account/sv_settlement_records', records, noParams);
export const bankAccountList = linkRoute(
  '/app/user/account/sv_settlement_bank_accounts',
  () => import('./bank_account_list_page'),
  noParams,
);
// Each of the following three pages closes with true if the user's payout account was changed, or may have been changed
// although no reply came.
/**
 * The `mode` "add" adds an account, "bc" adds missing files to an account, and "ct" submits a rejected account again.
 */
export const bankAccountEdit = linkRoute(
  '/app/user/account/sv_settlement_bank_account_edit',
  () => import('./bank_account_edit_page'),
  namedParams({ id: optionalText, mode: oneOf('add', 'bc', 'ct'), source: optionalText }),
);
export const cryptoWalletBind = linkRoute(
  '/app/user/account/sv_settlement_crypto_bind',
  () => import('./crypto_wallet_bind_page'),
  noParams,
);
export const hanloAccountBind = linkRoute(
  '/app/user/account/bind_hl_account',
  () => import('./hanlo_account_bind_page'),
  noParams,
);

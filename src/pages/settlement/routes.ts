import { keys, link, maybe, nothing, oneOf, text } from '#/navigation';
import { soon } from '../start/routes';

/** Of the domain `ym`, or of all. */
export const settlementList = link('/app/user/account/settlement_list', soon, keys({ ym: maybe }));
export const settlementRecords = link('/app/user/account/settlement_records', soon, nothing);
export const svSettlementCenter = link('/app/user/account/sv_settlement_center', soon, nothing);
/** Hands back the chosen orders, and what they come to. */
export const svSettlementOrderSelect = link(
  '/app/user/account/sv_settlement_order_select',
  soon<{ readonly orderIds: readonly string[]; readonly amountText: string }>,
  keys({ jsyebt: text, method: text, huilv: text }),
);
export const svSettlementRecords = link('/app/user/account/sv_settlement_records', soon, nothing);
// These hand back true when something has changed.
export const svSettlementBankAccounts = link(
  '/app/user/account/sv_settlement_bank_accounts',
  soon<boolean>,
  nothing,
);
/** "bc" completes an account, "ct" sends it again. */
export const svSettlementBankAccountEdit = link(
  '/app/user/account/sv_settlement_bank_account_edit',
  soon<boolean>,
  keys({ id: maybe, mode: oneOf('add', 'bc', 'ct'), source: maybe }),
);
export const svSettlementCryptoBind = link(
  '/app/user/account/sv_settlement_crypto_bind',
  soon<boolean>,
  nothing,
);
export const bindHLAccount = link('/app/user/account/bind_hl_account', soon<boolean>, nothing);

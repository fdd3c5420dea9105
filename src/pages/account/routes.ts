import { data, json, type Key, keys, link, maybe, nothing, oneOf, text, whole } from '#/navigation';
import { soon } from '../unknown/routes';

const params = () => import('./params');

// --- Money that comes in ---

/** With the way of payment and the amount to begin with. */
export const recharge = link('/app/user/account/recharge', soon, keys({ type: maybe, payAmount: maybe }));
/** Only this word says yes. */
const isTrue: Key<boolean | undefined> = {
  read: (found) => /^true$/i.test(found ?? ''),
  write: (value) => (value ? 'true' : null),
};
/** Begins with the list of this number; `isJP` shows what the account has earned with others. */
export const rechargeHistory = link(
  '/app/user/account/recharge_history',
  soon,
  keys({ uid: maybe, isJP: isTrue, index: whole }),
);
export const rechargeVerify = link(
  '/app/user/account/recharge_verify',
  soon,
  data(json(() => import('#/api/user/funds'), 'CzyzListData')),
);
export const integralDetail = link('/app/user/account/integral_detail', soon, nothing);
export const couponList = link('/app/user/account/coupon', soon, nothing);

// --- Messages of the registrar ---

export const siteMsg = link('/app/user/site_msg', soon, nothing);
export const siteMsgDetails = link(
  '/app/user/site_msg/detail',
  soon,
  data(json(() => import('#/api/user/messages'), 'SiteMsgData')),
);

// --- Invoices ---

/** "1" applies in the name of others. */
export const applyInvoiceContainer = link('/app/user/account/sv/apply_invoice', soon, data(text));
const invoice = data(json(() => import('#/api/user/invoices'), 'RespInvoiceListData'));
export const applyInvoiceSvList = link('/app/user/account/sv/invoice/apply_list', soon, nothing);
export const applyInvoiceListSvDetails = link(
  '/app/user/account/sv/invoice/apply_list_details',
  soon,
  invoice,
);
export const applyInvoiceList = link('/app/user/account/apply_invoice_list', soon, nothing);
export const applyInvoiceListDetail = link('/app/user/account/apply_invoice_list_detail', soon, invoice);
export const entrustApplyInvoice = link('/app/user/account/apply_invoice_entrust', soon, nothing);
export const applyInvoiceEntrustList = link('/app/user/account/apply_invoice_entrust_list', soon, nothing);

// --- Credit ---

export const creditLimitRequest = link('/app/user/account/credit_limit_request', soon, nothing);
export const creditLimitRequestList = link('/app/user/account/credit_limit_request_list', soon, nothing);
export const creditLimitReturnList = link('/app/user/account/credit_limit_return_list', soon, nothing);
export const creditLimitReturnListDetail = link(
  '/app/user/account/credit_limit_return_list_detail',
  soon,
  data(json(() => import('#/api/user/credit_limit'), 'RespCreditLimitRequestListData')),
);
export const creditLimitRules = link('/app/user/account/credit_limit_rules', soon, nothing);

// --- Money that goes out ---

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

// --- Sub-accounts and contracts ---

export const subAccount = link('/app/user/account/sub_account', soon, nothing);
export const subAccountInvite = link(
  '/app/user/account/sub_account/invite',
  soon<boolean>,
  data(json(params, 'SubAccountInvitePageParams')),
);
export const subAccountDetail = link(
  '/app/user/account/sub_account/detail',
  soon,
  data(json(params, 'SubAccountDetailPageParams')),
);
export const subAccountDomainLookup = link('/app/user/account/sub_account/domain_lookup', soon, nothing);
export const subAccountDomainLookupResult = link(
  '/app/user/account/sub_account/domain_lookup_result',
  soon,
  data(json(params, 'SubAccountDomainLookupResultPageParams')),
);
export const contractManage = link('/app/user/account/contract_manage', soon, nothing);

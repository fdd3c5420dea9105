import { data, json, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

const invoice = data(json(() => import('#/api/invoices'), 'RespInvoiceListData'));

/** "1" applies in the name of others. */
export const applyInvoiceContainer = link('/app/user/account/sv/apply_invoice', soon, data(text));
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

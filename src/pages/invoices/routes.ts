import type { RespInvoiceListData } from '#/api/invoices';
import { app, data, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

/** "1" applies in the name of others. */
export const applyInvoiceContainer = link('/app/user/account/sv/apply_invoice', soon, data(text));
export const applyInvoiceSvList = link('/app/user/account/sv/invoice/apply_list', soon, nothing);
export const applyInvoiceListSvDetails = app(
  '/app/user/account/sv/invoice/apply_list_details',
  soon<void, RespInvoiceListData>,
);
export const applyInvoiceList = link('/app/user/account/apply_invoice_list', soon, nothing);
export const applyInvoiceListDetail = app(
  '/app/user/account/apply_invoice_list_detail',
  soon<void, RespInvoiceListData>,
);
export const entrustApplyInvoice = link('/app/user/account/apply_invoice_entrust', soon, nothing);
export const applyInvoiceEntrustList = link('/app/user/account/apply_invoice_entrust_list', soon, nothing);

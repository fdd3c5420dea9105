import type { Invoice } from '#/api/invoices';
import { app, data, link, nothing, text } from '#/navigation';

/** "1" applies in the name of others. */
export const applyInvoice = link(
  '/app/user/account/sv/apply_invoice',
  () => import('./apply_invoice_page'),
  data(text),
);
export const invoiceEntrustmentAdd = link(
  '/app/user/account/apply_invoice_entrust',
  () => import('./invoice_entrustment_add_page'),
  nothing,
);
export const invoiceEntrustmentList = link(
  '/app/user/account/apply_invoice_entrust_list',
  () => import('./invoice_entrustment_list_page'),
  nothing,
);

// Each brand has its own addresses for the same pages.

const list = () => import('./invoice_list_page');
export const invoiceList = link('/app/user/account/apply_invoice_list', list, nothing);
export const sorviInvoiceList = link('/app/user/account/sv/invoice/apply_list', list, nothing);

const detail = () => import('./invoice_detail_page');
export const invoiceDetail = app<Invoice, void>('/app/user/account/apply_invoice_list_detail', detail);
export const sorviInvoiceDetail = app<Invoice, void>(
  '/app/user/account/sv/invoice/apply_list_details',
  detail,
);

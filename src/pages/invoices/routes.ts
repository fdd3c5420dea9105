import { dataParam, linkRoute, noParams, recordParam, text } from '#/navigation';

/** The parameter "1" means that the user requests an invoice in the name of a company. */
export const applyInvoice = linkRoute(
  '/app/user/account/sv/apply_invoice',
  () => import('./apply_invoice_page'),
  dataParam(text),
);
export const invoiceEntrustmentAdd = linkRoute(
  '/app/user/account/apply_invoice_entrust',
  () => import('./invoice_entrustment_add_page'),
  noParams,
);
export const invoiceEntrustmentList = linkRoute(
  '/app/user/account/apply_invoice_entrust_list',
  () => import('./invoice_entrustment_list_page'),
  noParams,
);

// The two brands have different paths for the same pages.

const list = () => import('./invoice_list_page');
export const invoiceList = linkRoute('/app/user/account/apply_invoice_list', list, noParams);
export const sorviInvoiceList = linkRoute('/app/user/account/sv/invoice/apply_list', list, noParams);

const detail = () => import('./invoice_detail_page');
const invoice = recordParam(() => import('#/api/invoices'), 'Invoice');
export const invoiceDetail = linkRoute('/app/user/account/apply_invoice_list_detail', detail, invoice);
export const sorviInvoiceDetail = linkRoute(
  '/app/user/account/sv/invoice/apply_list_details',
  detail,
  invoice,
);

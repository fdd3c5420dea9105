import type { RespInvoiceListData } from '#/api/invoices';
import { app, data, link, nothing, text } from '#/navigation';

/** "1" applies in the name of others. */
export const applyInvoiceContainer = link(
  '/app/user/account/sv/apply_invoice',
  () => import('./apply_invoice_page'),
  data(text),
);
export const entrustApplyInvoice = link(
  '/app/user/account/apply_invoice_entrust',
  () => import('./entrust_apply_invoice_page'),
  nothing,
);
export const applyInvoiceEntrustList = link(
  '/app/user/account/apply_invoice_entrust_list',
  () => import('./apply_invoice_entrust_list_page'),
  nothing,
);

// Each brand has its own addresses for the same pages.

const list = () => import('./apply_invoice_list_page');
export const applyInvoiceList = link('/app/user/account/apply_invoice_list', list, nothing);
export const applyInvoiceSvList = link('/app/user/account/sv/invoice/apply_list', list, nothing);

const detail = () => import('./apply_invoice_list_detail_page');
export const applyInvoiceListDetail = app<RespInvoiceListData, void>(
  '/app/user/account/apply_invoice_list_detail',
  detail,
);
export const applyInvoiceListSvDetails = app<RespInvoiceListData, void>(
  '/app/user/account/sv/invoice/apply_list_details',
  detail,
);

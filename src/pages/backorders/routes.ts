import { app, data, domains, json, keys, link, nothing, oneOf, text, whole } from '#/navigation';

// --- The market ---

export const drMainList = link('/app/domain_rush/main_list', () => import('./main_list_page'), nothing);
export const drAllDomains = link(
  '/app/domain_rush/all_domains',
  () => import('./all_domains_page'),
  data(json(() => import('#/base/filter_params'), 'DomainAllListPageParams')),
);
export const drReserveList = link(
  '/app/domain_rush/reserve_list',
  () => import('./reserve_list_page'),
  nothing,
);

// --- Ordering ---

export const domainOrder = link('/app/domain/reserve', () => import('./order_page'), data(domains));
export const domainOrderFormatted = link(
  '/app/domain/reserve_formatted',
  () => import('./order_formatted_page'),
  nothing,
);
/** Begins with the channel of this id, and hands back the chosen one; "1" sets the usual one as well. */
export const domainOrderChannel = link(
  '/app/domain/reserve_channel',
  () => import('./order_channel_page'),
  keys({ data: text, isEdit: oneOf('0', '1') }),
);
export const domainBatchOrder = app('/app/domain/batch_reserve', () => import('./batch_order_page'));
/** Hands back the order as the user has changed it. */
export const domainBatchOrderEdit = app(
  '/app/domain/batch_reserve_edit',
  () => import('./batch_order_edit_page'),
);

// --- Orders ---

export const myOrderDomains = link('/app/user/domain/my_order', () => import('./my_order_page'), data(whole));
export const myOrderDomainsSearch = link(
  '/app/user/domain/my_order/search',
  () => import('./my_order_search_page'),
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
export const myOrderBudget = app('/app/user/domain/my_order/budget', () => import('./my_order_budget_page'));

// --- Reminders ---

export const domainRemindList = link(
  '/app/user/domain/remind_list',
  () => import('./domain_remind_list_page'),
  nothing,
);
export const domainRemindAdd = link(
  '/app/user/domain/remind_add',
  () => import('./domain_remind_add_page'),
  data(domains),
);
export const domainRemindAddResult = app(
  '/app/user/domain/remind_add_result',
  () => import('./domain_remind_add_result_page'),
);
export const domainRemindDel = link(
  '/app/user/domain/remind_del',
  () => import('./domain_remind_del_page'),
  data(domains),
);

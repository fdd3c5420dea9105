import type { OrderChannelData } from '#/api/backorders/orders';
import { app, data, domains, json, keys, link, nothing, oneOf, text, whole } from '#/navigation';
import { soon } from '../start/routes';
import type { DomainReserveResParams, DomainReserveResParamsData, MyOrderBudgetPageParams } from './params';

// --- The market ---

export const drMainList = link('/app/domain_rush/main_list', soon, nothing);
export const drAllDomains = link(
  '/app/domain_rush/all_domains',
  soon,
  data(json(() => import('#/base/filter_params'), 'DomainAllListPageParams')),
);
export const drReserveList = link('/app/domain_rush/reserve_list', soon, nothing);

// --- Ordering ---

export const domainOrder = link('/app/domain/reserve', soon, data(domains));
export const domainOrderFormatted = link('/app/domain/reserve_formatted', soon, nothing);
/** Begins with the channel of this id, and hands back the chosen one; "1" sets the usual one as well. */
export const domainOrderChannel = link(
  '/app/domain/reserve_channel',
  soon<OrderChannelData>,
  keys({ data: text, isEdit: oneOf('0', '1') }),
);
export const domainBatchOrder = app('/app/domain/batch_reserve', soon<void, DomainReserveResParams>);
/** Hands back the order as the user has changed it. */
export const domainBatchOrderEdit = app(
  '/app/domain/batch_reserve_edit',
  soon<DomainReserveResParamsData, DomainReserveResParamsData>,
);

// --- Orders ---

export const myOrderDomains = link('/app/user/domain/my_order', soon, data(whole));
export const myOrderDomainsSearch = link(
  '/app/user/domain/my_order/search',
  soon,
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
/** Hands back true when a budget was changed. */
export const myOrderBudget = app('/app/user/domain/my_order/budget', soon<boolean, MyOrderBudgetPageParams>);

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

import { app, data, domains, json, keys, link, nothing, oneOf, text, whole } from '#/navigation';

// --- The market ---

export const backorderMarket = link(
  '/app/domain_rush/main_list',
  () => import('./backorder_market_page'),
  nothing,
);
export const allDrops = link(
  '/app/domain_rush/all_domains',
  () => import('./all_drops_page'),
  data(json(() => import('#/base/filter_params'), 'MarketListParams')),
);
export const collectedDrops = link(
  '/app/domain_rush/reserve_list',
  () => import('./collected_drops_page'),
  nothing,
);

// --- Ordering ---

export const backorderDomains = link(
  '/app/domain/reserve',
  () => import('./backorder_domains_page'),
  data(domains),
);
export const backorderLines = link(
  '/app/domain/reserve_formatted',
  () => import('./backorder_lines_page'),
  nothing,
);
/** Begins with the channel of this id, or but for "1" with the usual one, and hands back the chosen one. */
export const backorderChannel = link(
  '/app/domain/reserve_channel',
  () => import('./backorder_channel_page'),
  keys({ data: text, isEdit: oneOf('0', '1') }),
);
export const batchBackorder = app('/app/domain/batch_reserve', () => import('./batch_backorder_page'));
/** Hands back the order as the user has changed it. */
export const batchBackorderEdit = app(
  '/app/domain/batch_reserve_edit',
  () => import('./batch_backorder_edit_page'),
);

// --- Orders ---

export const myBackorders = link(
  '/app/user/domain/my_order',
  () => import('./my_backorders_page'),
  data(whole),
);
export const myBackordersSearch = link(
  '/app/user/domain/my_order/search',
  () => import('./my_backorders_search_page'),
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
export const backorderBudget = app(
  '/app/user/domain/my_order/budget',
  () => import('./backorder_budget_page'),
);

// --- Reminders ---

export const reminderList = link(
  '/app/user/domain/remind_list',
  () => import('./reminder_list_page'),
  nothing,
);
export const reminderAdd = link(
  '/app/user/domain/remind_add',
  () => import('./reminder_add_page'),
  data(domains),
);
export const reminderAddResult = app(
  '/app/user/domain/remind_add_result',
  () => import('./reminder_add_result_page'),
);
export const reminderDelete = link(
  '/app/user/domain/remind_del',
  () => import('./reminder_delete_page'),
  data(domains),
);

import {
  dataParam,
  domains,
  internalRoute,
  json,
  linkRoute,
  namedParams,
  noParams,
  oneOf,
  recordParam,
  text,
  wholeNumber,
} from '#/navigation';

// --- The market ---

export const backorderMarket = linkRoute(
  '/app/domain_rush/main_list',
  () => import('./backorder_market_page'),
  noParams,
);
export const allDrops = linkRoute(
  '/app/domain_rush/all_domains',
  () => import('./all_drops_page'),
  dataParam(json(() => import('#/base/filter/filter_params'), 'MarketListParams')),
);
export const collectedDrops = linkRoute(
  '/app/domain_rush/reserve_list',
  () => import('./collected_drops_page'),
  noParams,
);

// --- Ordering ---

export const backorderDomains = linkRoute(
  '/app/domain/reserve',
  () => import('./backorder_domains_page'),
  dataParam(domains),
);
export const backorderLines = linkRoute(
  '/app/domain/reserve_formatted',
  () => import('./backorder_lines_page'),
  noParams,
);
/**
 * Returns the chosen channel. `data` is the id of the channel that is selected at first. If it is empty, the default
 * channel is selected, or none if `isEdit` is "1".
 */
export const backorderChannel = linkRoute(
  '/app/domain/reserve_channel',
  () => import('./backorder_channel_page'),
  namedParams({ data: text, isEdit: oneOf('0', '1') }),
);
export const batchBackorder = internalRoute(
  '/app/domain/batch_reserve',
  () => import('./batch_backorder_page'),
);
/** Returns the edited order. */
export const batchBackorderEdit = internalRoute(
  '/app/domain/batch_reserve_edit',
  () => import('./batch_backorder_edit_page'),
);

// --- The user's orders ---

export const myBackorders = linkRoute(
  '/app/user/domain/my_order',
  () => import('./my_backorders_page'),
  dataParam(wholeNumber),
);
export const myBackordersSearch = linkRoute(
  '/app/user/domain/my_order/search',
  () => import('./my_backorders_search_page'),
  recordParam(() => import('../search/params'), 'DomainSearchParams'),
);
export const backorderBudget = internalRoute(
  '/app/user/domain/my_order/budget',
  () => import('./backorder_budget_page'),
);

// --- Reminders ---

export const reminderList = linkRoute(
  '/app/user/domain/remind_list',
  () => import('./reminder_list_page'),
  noParams,
);
export const reminderAdd = linkRoute(
  '/app/user/domain/remind_add',
  () => import('./reminder_add_page'),
  dataParam(domains),
);
export const reminderAddResult = internalRoute(
  '/app/user/domain/remind_add_result',
  () => import('./reminder_add_result_page'),
);
export const reminderDelete = linkRoute(
  '/app/user/domain/remind_del',
  () => import('./reminder_delete_page'),
  dataParam(domains),
);

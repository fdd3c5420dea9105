import { dataParam, linkRoute, namedParams, noParams, text, wholeNumber } from '#/navigation';

export const domainBroker = linkRoute(
  '/app/user/domain/broker',
  () => import('./domain_broker_page'),
  noParams,
);
export const entrustBuy = linkRoute(
  '/app/user/domain/broker_entrust_buy',
  () => import('./entrust_buy_page'),
  dataParam(text),
);
/**
 * 1 lists the purchases in which other users want the user's domains. Any other number lists the user's own purchases.
 */
export const entrustmentList = linkRoute(
  '/app/user/domain/broker_entrusted_or_received',
  () => import('./entrustment_list_page'),
  dataParam(wholeNumber),
);
export const entrustmentProgress = linkRoute(
  '/app/user/domain/entrust_buy_record',
  () => import('./entrustment_progress_page'),
  namedParams({ ym: text, id: text }),
);

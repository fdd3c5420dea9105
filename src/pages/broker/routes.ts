import { data, keys, link, nothing, text, whole } from '#/navigation';

export const domainBroker = link('/app/user/domain/broker', () => import('./domain_broker_page'), nothing);
export const entrustBuy = link(
  '/app/user/domain/broker_entrust_buy',
  () => import('./entrust_buy_page'),
  data(text),
);
/** 1 shows what others have entrusted to the user. */
export const entrustmentList = link(
  '/app/user/domain/broker_entrusted_or_received',
  () => import('./entrustment_list_page'),
  data(whole),
);
export const entrustmentProgress = link(
  '/app/user/domain/entrust_buy_record',
  () => import('./entrustment_progress_page'),
  keys({ ym: text, id: text }),
);

import { data, keys, link, nothing, text, whole } from '#/navigation';

export const domainBroker = link('/app/user/domain/broker', () => import('./domain_broker_page'), nothing);
export const domainBrokerEntrustBuy = link(
  '/app/user/domain/broker_entrust_buy',
  () => import('./entrust_buy_page'),
  data(text),
);
/** 1 shows what others have entrusted to the user. */
export const entrustBuyOrReceived = link(
  '/app/user/domain/broker_entrusted_or_received',
  () => import('./entrust_buy_or_received_page'),
  data(whole),
);
export const entrustBuyRecord = link(
  '/app/user/domain/entrust_buy_record',
  () => import('./entrust_buy_record_page'),
  keys({ ym: text, id: text }),
);

import { data, keys, link, nothing, text, whole } from '#/navigation';
import { soon } from '../start/routes';

export const domainBroker = link('/app/user/domain/broker', soon, nothing);
export const domainBrokerEntrustBuy = link('/app/user/domain/broker_entrust_buy', soon, data(text));
/** 1 shows what others have entrusted to the user. */
export const entrustBuyOrReceived = link('/app/user/domain/broker_entrusted_or_received', soon, data(whole));
export const entrustBuyRecord = link(
  '/app/user/domain/entrust_buy_record',
  soon,
  keys({ ym: text, id: text }),
);

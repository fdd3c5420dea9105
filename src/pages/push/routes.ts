import { data, domains, json, keys, link, maybe, nothing, oneOf, text } from '#/navigation';

const params = () => import('./params');

export const domainPush = link(
  '/app/user/domain/push',
  () => import('./domain_push_page'),
  data(json(params, 'DomainPushParams')),
);
/** "0" for those that came, "1" for those that went. */
export const domainPushList = link(
  '/app/user/domain/push_list',
  () => import('./domain_push_list_page'),
  data(oneOf('0', '1')),
);
export const domainPushReceived = link(
  '/app/user/domain/push_list_recv',
  () => import('./domain_push_received_page'),
  keys({ sou: maybe }),
);
export const domainPushSent = link(
  '/app/user/domain/push_list_send',
  () => import('./domain_push_sent_page'),
  keys({ sou: maybe }),
);
export const domainExchange = link(
  '/app/user/domain/exchange',
  () => import('./domain_exchange_page'),
  data(domains),
);
export const domainExchangeList = link(
  '/app/user/domain/exchange_list',
  () => import('./domain_exchange_list_page'),
  nothing,
);
export const domainExchangeDetail = link(
  '/app/user/domain/exchange_detail',
  () => import('./domain_exchange_detail_page'),
  data(text),
);

import {
  dataParam,
  domains,
  linkRoute,
  namedParams,
  noParams,
  oneOf,
  optionalText,
  recordParam,
  text,
} from '#/navigation';

const params = () => import('./params');

export const domainPush = linkRoute(
  '/app/user/domain/push',
  () => import('./domain_push_page'),
  recordParam(params, 'DomainPushParams'),
);
/** The parameter is the tab: "0" for received pushes, "1" for sent pushes. */
export const domainPushList = linkRoute(
  '/app/user/domain/push_list',
  () => import('./domain_push_list_page'),
  dataParam(oneOf('0', '1')),
);
export const domainPushReceived = linkRoute(
  '/app/user/domain/push_list_recv',
  () => import('./domain_push_received_page'),
  namedParams({ sou: optionalText }),
);
export const domainPushSent = linkRoute(
  '/app/user/domain/push_list_send',
  () => import('./domain_push_sent_page'),
  namedParams({ sou: optionalText }),
);
export const domainExchange = linkRoute(
  '/app/user/domain/exchange',
  () => import('./domain_exchange_page'),
  dataParam(domains),
);
export const domainExchangeList = linkRoute(
  '/app/user/domain/exchange_list',
  () => import('./domain_exchange_list_page'),
  noParams,
);
export const domainExchangeDetail = linkRoute(
  '/app/user/domain/exchange_detail',
  () => import('./domain_exchange_detail_page'),
  dataParam(text),
);

import { data, domains, json, keys, link, maybe, nothing, oneOf, text } from '#/navigation';
import { soon } from '../start/routes';

const params = () => import('./params');

export const domainPush = link('/app/user/domain/push', soon, data(json(params, 'DomainPushParams')));
/** "0" for those that came, "1" for those that went. */
export const domainPushList = link('/app/user/domain/push_list', soon, data(oneOf('0', '1')));
export const domainPushListRecv = link('/app/user/domain/push_list_recv', soon, keys({ sou: maybe }));
export const domainPushListSend = link('/app/user/domain/push_list_send', soon, keys({ sou: maybe }));
export const domainExchange = link('/app/user/domain/exchange', soon, data(domains));
export const domainExchangeList = link('/app/user/domain/exchange_list', soon, nothing);
export const domainExchangeDetail = link('/app/user/domain/exchange_detail', soon, data(text));

import { data, json, keys, link, nothing, text } from '#/navigation';
import { soon } from '../unknown/routes';

const params = () => import('./params');

export const ticketAdd = link('/app/user/ticket', soon, data(json(params, 'TicketPageParams')));
export const ticketList = link('/app/user/work_order_list', soon, nothing);
/** For the ticket of this id. */
export const ticketAddComment = link(
  '/app/user/ticket_add_comment',
  soon,
  keys({ data: text, params: json(params, 'TicketPageParams') }),
);
export const ticketDetails = link('/app/user/ticket_view_ticket', soon, data(text));

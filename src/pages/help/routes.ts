import { dataParam, json, linkRoute, namedParams, noParams, text } from '#/navigation';

const params = () => import('./params');

export const customerCenter = linkRoute(
  '/app/customer_center',
  () => import('./customer_center_page'),
  noParams,
);
export const questionList = linkRoute(
  '/app/user/customer_center/question_list',
  () => import('./question_list_page'),
  noParams,
);
export const contactUs = linkRoute('/app/contact_us', () => import('./contact_us_page'), noParams);
export const feedback = linkRoute('/app/user/feedback', () => import('./feedback_page'), noParams);
export const ticketAdd = linkRoute(
  '/app/user/ticket',
  () => import('./ticket_add_page'),
  dataParam(json(params, 'TicketParams')),
);
export const ticketList = linkRoute(
  '/app/user/work_order_list',
  () => import('./ticket_list_page'),
  noParams,
);
export const ticketDetails = linkRoute(
  '/app/user/ticket_view_ticket',
  () => import('./ticket_details_page'),
  dataParam(text),
);
/** `data` is the id of the ticket. */
export const ticketAddComment = linkRoute(
  '/app/user/ticket_add_comment',
  () => import('./ticket_add_comment_page'),
  namedParams({ data: text, params: json(params, 'TicketParams') }),
);

import { data, json, keys, link, nothing, text } from '#/navigation';

const params = () => import('./params');

export const customerCenter = link('/app/customer_center', () => import('./customer_center_page'), nothing);
export const questionList = link(
  '/app/user/customer_center/question_list',
  () => import('./question_list_page'),
  nothing,
);
export const contactUs = link('/app/contact_us', () => import('./contact_us_page'), nothing);
export const feedback = link('/app/user/feedback', () => import('./feedback_page'), nothing);
export const ticketAdd = link(
  '/app/user/ticket',
  () => import('./ticket_add_page'),
  data(json(params, 'TicketParams')),
);
export const ticketList = link('/app/user/work_order_list', () => import('./ticket_list_page'), nothing);
export const ticketDetails = link(
  '/app/user/ticket_view_ticket',
  () => import('./ticket_details_page'),
  data(text),
);
/** For the ticket of this id. */
export const ticketAddComment = link(
  '/app/user/ticket_add_comment',
  () => import('./ticket_add_comment_page'),
  keys({ data: text, params: json(params, 'TicketParams') }),
);

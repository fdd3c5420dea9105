import type { SiteMsgData } from '#/api/messages/site_messages';
import { app, data, json, link, nothing, text } from '#/navigation';

const params = () => import('./params');

export const message = link('/app/user/message', () => import('./message_page'), nothing);
export const messageChat = link('/app/user/message_chat', () => import('./message_chat_page'), data(text));
/** The messages of one conversation. */
export const messageTemplate = link(
  '/app/user/message_template',
  () => import('./message_template_page'),
  data(json(params, 'MessageParams')),
);
export const messageSetting = link(
  '/app/user/message_setting',
  () => import('./message_setting_page'),
  nothing,
);
export const siteMsg = link('/app/user/site_msg', () => import('./site_msg_page'), nothing);
export const siteMsgDetails = app<SiteMsgData, void>(
  '/app/user/site_msg/detail',
  () => import('./site_msg_details_page'),
);

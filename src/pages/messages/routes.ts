import type { SiteMsgData } from '#/api/messages/site_messages';
import { app, data, json, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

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
export const siteMsg = link('/app/user/site_msg', soon, nothing);
export const siteMsgDetails = app('/app/user/site_msg/detail', soon<void, SiteMsgData>);

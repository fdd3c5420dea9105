import type { SiteMessage } from '#/api/messages/site_messages';
import { app, data, json, link, nothing, text } from '#/navigation';

const params = () => import('./params');

export const conversationList = link('/app/user/message', () => import('./conversation_list_page'), nothing);
export const sampleChat = link('/app/user/message_chat', () => import('./sample_chat_page'), data(text));
/** The messages of one conversation. */
export const conversationDetail = link(
  '/app/user/message_template',
  () => import('./conversation_detail_page'),
  data(json(params, 'ConversationParams')),
);
export const messageSetting = link(
  '/app/user/message_setting',
  () => import('./message_setting_page'),
  nothing,
);
export const siteMessageList = link('/app/user/site_msg', () => import('./site_message_list_page'), nothing);
export const siteMessageDetail = app<SiteMessage, void>(
  '/app/user/site_msg/detail',
  () => import('./site_message_detail_page'),
);

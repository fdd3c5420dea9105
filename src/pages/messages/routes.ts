/*
 * Connects the addresses of the message pages with the code that draws them. Each page, and the
 * description of the conversation parameters, is imported by a function, so it is loaded when that
 * function is called and not together with the routes.
 */
import type { SiteMessage } from '#/api/messages/site_messages';
import { dataParam, internalRoute, linkRoute, noParams, recordParam, text } from '#/navigation';

const params = () => import('./params');

export const conversationList = linkRoute(
  '/app/user/message',
  () => import('./conversation_list_page'),
  noParams,
);
export const sampleChat = linkRoute(
  '/app/user/message_chat',
  () => import('./sample_chat_page'),
  dataParam(text),
);
export const conversationDetail = linkRoute(
  '/app/user/message_template',
  () => import('./conversation_detail_page'),
  recordParam(params, 'ConversationParams'),
);
export const messageSetting = linkRoute(
  '/app/user/message_setting',
  () => import('./message_setting_page'),
  noParams,
);
export const siteMessageList = linkRoute(
  '/app/user/site_msg',
  () => import('./site_message_list_page'),
  noParams,
);
/**
 * The argument is the whole message, not its ID, so the detail page can draw it without a request.
 */
export const siteMessageDetail = internalRoute<SiteMessage, void>(
  '/app/user/site_msg/detail',
  () => import('./site_message_detail_page'),
);

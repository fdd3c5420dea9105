import type { SiteMsgData } from '#/api/messages/site_messages';
import { app, data, json, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

const params = () => import('./params');

export const message = link('/app/user/message', soon, nothing);
export const messageChat = link('/app/user/message_chat', soon, data(text));
/** The messages of one conversation. */
export const messageTemplate = link('/app/user/message_template', soon, data(json(params, 'MessageParams')));
export const messageSetting = link('/app/user/message_setting', soon, nothing);
export const siteMsg = link('/app/user/site_msg', soon, nothing);
export const siteMsgDetails = app('/app/user/site_msg/detail', soon<void, SiteMsgData>);

import { type Infer, int, list, record, text } from '#/base/record';
import { SocketMessageType } from '#/network/socket_message';
import { socketAnswer, socketCall } from '../socket_call';

/** A kind of notification that the user can switch off: name `mc`, description `sm`. `tzzt` is 1 if it is on. */
export const NoticeSetting = record({ mc: text, tzzt: int, icon: text, sm: text, id: int });
export type NoticeSetting = Infer<typeof NoticeSetting>;
export const NoticeSettingsAnswer = socketAnswer(list(NoticeSetting));

/** The user's profile as other users see it in messages: picture `tx` and nickname `nc`. */
export const MessageProfile = record({
  uid: int,
  tx: text,
  xsuid: text,
  nc: text,
  mc: text,
  bz: text,
  sm: text,
  id: int,
});
export const MessageProfileAnswer = socketAnswer(MessageProfile);

/** Signs the account out of the message server. */
export const signOutOfMessages = socketCall(SocketMessageType.socketLogout);

/**
 * Returns the number of unread messages. Returns `undefined` if the server doesn't send this number: callers then keep
 * the previous number.
 */
export const getUnreadCount = socketCall(SocketMessageType.messageUnreadCount, {
  reply: (json) => {
    const { code, data } = socketAnswer(int).parse(json);
    return code === 1 ? data : undefined;
  },
});

export const getNoticeSettings = socketCall(SocketMessageType.messageSettings, {
  reply: NoticeSettingsAnswer.parse,
});

/** The new setting `tzzt` of the notification kind `xtid`, as the server has saved it. */
export const NoticeSettingChange = record({ uid: text, tzzt: text, rid: text, czlx: text, xtid: text });
export const NoticeSettingChangeAnswer = socketAnswer(NoticeSettingChange);

export const setNoticeSetting = socketCall(SocketMessageType.messageSettingNotice, {
  fields: (on: boolean, id: number) => ({ xtid: String(id), tzzt: on ? '1' : '0' }),
  reply: NoticeSettingChangeAnswer.parse,
});

export const getMessageProfile = socketCall(SocketMessageType.userInfo, {
  reply: MessageProfileAnswer.parse,
});

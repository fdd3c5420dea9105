import { type Infer, int, list, record, text } from '#/base/record';
import { SocketMessageType } from '#/network/socket_message';
import { socketAnswer, socketCall } from '../socket_call';

/** A kind of notices that the user can switch off: its name `mc`, what it is about `sm`, and whether it is on. */
export const NoticeSetting = record({ mc: text, tzzt: int, icon: text, sm: text, id: int });
export type NoticeSetting = Infer<typeof NoticeSetting>;
export const NoticeSettingsAnswer = socketAnswer(list(NoticeSetting));

/** How others see the user in messages: the picture `tx` and the nickname `nc`. */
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

/** Signs the account out of the messages. */
export const signOutOfMessages = socketCall(SocketMessageType.socketLogout);

/** How many messages are unread; nothing when the server doesn't say, and the last number stands. */
export const getUnreadCount = socketCall(SocketMessageType.messageUnreadCount, {
  reply: (json) => {
    const { code, data } = socketAnswer(int).parse(json);
    return code === 1 ? data : undefined;
  },
});

export const getNoticeSettings = socketCall(SocketMessageType.messageSettings, {
  reply: NoticeSettingsAnswer.parse,
});

/** How the server has set the kind `xtid`. */
export const NoticeSettingChange = record({ uid: text, tzzt: text, rid: text, czlx: text, xtid: text });
export const NoticeSettingChangeAnswer = socketAnswer(NoticeSettingChange);

export const setNoticeSetting = socketCall(SocketMessageType.messageSettingNotice, {
  fields: (on: boolean, id: number) => ({ xtid: String(id), tzzt: on ? '1' : '0' }),
  reply: NoticeSettingChangeAnswer.parse,
});

export const getMessageProfile = socketCall(SocketMessageType.userInfo, {
  reply: MessageProfileAnswer.parse,
});

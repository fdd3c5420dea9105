import { int, list, type Of, record, text } from '#/base/record';
import { SocketMessageType } from '#/network/socket_message';
import { answer, socketCall } from '../socket_call';

/** A kind of notices that the user can switch off: its name `mc`, what it is about `sm`, and whether it is on. */
export const ImSystemSettingsData = record({ mc: text, tzzt: int, icon: text, sm: text, id: int });
export type ImSystemSettingsData = Of<typeof ImSystemSettingsData>;
export const ImSystemSettingsModel = answer(list(ImSystemSettingsData));

/** How others see the user in messages: the picture `tx` and the nickname `nc`. */
export const ImUserInfoData = record({
  uid: int,
  tx: text,
  xsuid: text,
  nc: text,
  mc: text,
  bz: text,
  sm: text,
  id: int,
});
export type ImUserInfoData = Of<typeof ImUserInfoData>;
export const ImUserInfoModel = answer(ImUserInfoData);

/** Signs the account out of the messages. */
export const logout = socketCall(SocketMessageType.socketLogout);

/** How many messages are unread; nothing when the server doesn't say, and the last number stands. */
export const unreadCount = socketCall(SocketMessageType.messageUnreadCount, {
  reply: (json) => {
    const { code, data } = answer(int).of(json);
    return code === 1 ? data : undefined;
  },
});

export const messageSettings = socketCall(SocketMessageType.messageSettings, {
  reply: ImSystemSettingsModel.of,
});

/** How the server has set the kind `xtid`. */
export const ImSystemSettingsEditData = record({ uid: text, tzzt: text, rid: text, czlx: text, xtid: text });
export type ImSystemSettingsEditData = Of<typeof ImSystemSettingsEditData>;
export const ImSystemSettingsEditModel = answer(ImSystemSettingsEditData);

export const systemsSettingEdit = socketCall(SocketMessageType.messageSettingNotice, {
  fields: (on: boolean, id: number) => ({ xtid: String(id), tzzt: on ? '1' : '0' }),
  reply: ImSystemSettingsEditModel.of,
});

export const userInfo = socketCall(SocketMessageType.userInfo, { reply: ImUserInfoModel.of });

import { int, type JsonObject, record, text } from '#/base/record';

/** The kinds of messages. The field `czlx` contains them. */
export const SocketMessageType = {
  ping: 'ping',
  /** Signs in the device if no account is signed in. */
  sbLogin: 'sblogin',
  /** Signs the account in with its message token. */
  userLogin: 'zhlogin',
  userInfo: 'get_user',
  userEdit: 'edit_user',
  /**
   * Requests a message token. To prove who the user is, the app sends the token that it got when the user signed in
   * over HTTP.
   */
  socketLogin: 'login',
  socketLogout: 'tuilogin',
  sessionList: 'get_hhlist',
  sessionEdit: 'edit_hh',
  messageUnreadCount: 'get_wdxxzs',
  messageReadAll: 'ydall',
  messageList: 'get_xxlist',
  messageSettings: 'get_xxsz',
  messageSettingNotice: 'xx_sz',
  bidHallExit: 'tuichuroom',
  bidHallMsgSend: 'send_xx',
  bidHallCommonPhrases: 'get_kjhf',
  bidHallPhrasesMsgList: 'get_kjhf_list',
  bidHallOnlineCount: 'get_zxrs',
  // The server sends these messages by itself. They are never the reply to a request.
  sendOne2: 'send_one2',
  sendMany2: 'send_many2',
  sendAll2: 'send_all2',
  sendAll: 'send_all',
  sendOne3: 'send_one3',
  sendOne3Mdr: 'send_one3_mdr',
  sendMany3: 'send_many3',
  sendMany3Mdr: 'send_many3_mdr',
} as const;
export type SocketMessageType = (typeof SocketMessageType)[keyof typeof SocketMessageType];

/** The fields that every message of the server has. `which` says to which request it replies. */
export const SocketAnswer = record({ code: int, msg: text, czlx: text, which: text, xxtoken: text });

/** Returns a message for the log, without its token. In the reply to "login", the token is the field `data`. */
export const maskTokens = (message: JsonObject): JsonObject =>
  message.czlx === SocketMessageType.socketLogin ? { ...message, data: '***' } : message;

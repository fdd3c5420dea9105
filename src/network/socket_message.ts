import { type Infer, int, type JsonObject, record, text } from '#/base/record';

/** What a message is about, by its `czlx`. */
export const SocketMessageType = {
  ping: 'ping',
  /** Signs the device in while no account is. */
  sbLogin: 'sblogin',
  /** Signs the account in with its message token. */
  userLogin: 'zhlogin',
  userInfo: 'get_user',
  userEdit: 'edit_user',
  /** Gets a message token for the one of the sign-in by HTTP. */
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
  // The server sends these by itself.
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

/** What every message of the server has; `which` names the request that it answers. */
export const SocketAnswer = record({ code: int, msg: text, czlx: text, which: text, xxtoken: text });
export type SocketAnswer = Infer<typeof SocketAnswer>;

/** A message as the log may have it: the reply to "login" is itself a token. */
export const maskTokens = (message: JsonObject): JsonObject =>
  message.czlx === SocketMessageType.socketLogin ? { ...message, data: '***' } : message;

import { type Infer, int, intOr, list, record, text, texts } from '#/base/record';
import { SocketMessageType } from '#/network/socket_message';
import { socketAnswer, socketCall } from '../socket_call';

/** The chat room of the auction hall. Users talk there, and the server reports bids. */
export const HALL = { rid: 'jingjiadating' };

/** The content of a message: the text `nr`, or a bid of `qian` yuan for the domain `ym`. */
export const HallContent = record({ qian: text, ym: text, nr: text });

/** A message in the chat room `rid`. `mc` is the name of the user, and `jph` their bidder number. */
export const HallMessage = record({
  uid: text,
  jph: text,
  /** 1 or 2 if the message reports that the domain is sold. 1 is a notice, and 2 is a line of the chat. */
  debiao: intOr(-1),
  nr: HallContent,
  tx: text,
  mc: text,
  tuid: text,
  rid: text,
  czlx: text,
});
export type HallMessage = Infer<typeof HallMessage>;

/** The format of the messages that `SocketEvent.bidHallMessage` publishes. */
export const HallMessageAnswer = socketAnswer(HallMessage);

/** `zxrs` is the number of visitors, and `tx` contains the pictures of some of them. */
export const HallVisitors = record({ tx: texts, zxrs: int });
export type HallVisitors = Infer<typeof HallVisitors>;

export const getHallVisitors = socketCall(SocketMessageType.bidHallOnlineCount, {
  fields: () => HALL,
  reply: socketAnswer(HallVisitors).parse,
});

export const getHallMessages = socketCall(SocketMessageType.bidHallPhrasesMsgList, {
  fields: () => HALL,
  reply: socketAnswer(list(HallMessage)).parse,
});

/** Returns the predefined texts that the user can send. */
export const getHallPhrases = socketCall(SocketMessageType.bidHallCommonPhrases, {
  reply: socketAnswer(texts).parse,
});

/** Returns the sent message, so that the hall can show it. */
export const sayInHall = socketCall(SocketMessageType.bidHallMsgSend, {
  fields: (nr: string) => ({ ...HALL, nr }),
  reply: HallMessageAnswer.parse,
});

export const leaveHall = socketCall(SocketMessageType.bidHallExit, { fields: () => HALL });

import { type Infer, int, intOr, list, record, text, texts } from '#/base/record';
import { SocketMessageType } from '#/network/socket_message';
import { socketAnswer, socketCall } from '../socket_call';

/** The auction hall, where users talk and the server tells of bids. */
export const HALL = { rid: 'jingjiadating' };

/** What is said: the text `nr`, or a bid of `qian` for the domain `ym`. */
export const HallContent = record({ qian: text, ym: text, nr: text });

/** A message in the hall, by the user `mc` with the bidder's number `jph`. */
export const HallMessage = record({
  uid: text,
  jph: text,
  /** 2: the domain is sold. */
  debiao: intOr(-1),
  nr: HallContent,
  tx: text,
  mc: text,
  tuid: text,
  rid: text,
  czlx: text,
});
export type HallMessage = Infer<typeof HallMessage>;

/** A new message, as `SocketEvent.bidHallMessage` brings it. */
export const HallMessageAnswer = socketAnswer(HallMessage);

/** Pictures of some who are there, and how many there are. */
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

/** Texts that a tap sends. */
export const getHallPhrases = socketCall(SocketMessageType.bidHallCommonPhrases, {
  reply: socketAnswer(texts).parse,
});

/** Answers the message as the hall shows it. */
export const sayInHall = socketCall(SocketMessageType.bidHallMsgSend, {
  fields: (nr: string) => ({ ...HALL, nr }),
  reply: HallMessageAnswer.parse,
});

export const leaveHall = socketCall(SocketMessageType.bidHallExit, { fields: () => HALL });

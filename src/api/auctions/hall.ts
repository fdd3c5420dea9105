import { int, intOr, list, type Of, record, text, texts } from '#/base/record';
import { SocketMessageType } from '#/network/socket_message';
import { answer, socketCall } from '../socket_call';

/** The auction hall, where users talk and the server tells of bids. */
export const HALL = { rid: 'jingjiadating' };

/** What is said: the text `nr`, or a bid of `qian` for the domain `ym`. */
export const ImBidNoticeNr = record({ qian: text, ym: text, nr: text });

/** A message in the hall, by the user `mc` with the bidder's number `jph`. */
export const ImBidNoticeData = record({
  uid: text,
  jph: text,
  /** 2: the domain is sold. */
  debiao: intOr(-1),
  nr: ImBidNoticeNr,
  tx: text,
  mc: text,
  tuid: text,
  rid: text,
  czlx: text,
});
export type ImBidNoticeData = Of<typeof ImBidNoticeData>;

/** A new message, as `SocketEvent.bidHallMessage` brings it. */
export const ImBidNoticeModel = answer(ImBidNoticeData);

/** Pictures of some who are there, and how many there are. */
export const ImBidOnlineData = record({ tx: texts, zxrs: int });
export type ImBidOnlineData = Of<typeof ImBidOnlineData>;

export const bidOnlineCount = socketCall(SocketMessageType.bidHallOnlineCount, {
  fields: () => HALL,
  reply: answer(ImBidOnlineData).of,
});

export const bidMessages = socketCall(SocketMessageType.bidHallPhrasesMsgList, {
  fields: () => HALL,
  reply: answer(list(ImBidNoticeData)).of,
});

/** Texts that a tap sends. */
export const bidHallCommonPhrases = socketCall(SocketMessageType.bidHallCommonPhrases, {
  reply: answer(texts).of,
});

/** Answers the message as the hall shows it. */
export const bidHallMsgSend = socketCall(SocketMessageType.bidHallMsgSend, {
  fields: (nr: string) => ({ ...HALL, nr }),
  reply: ImBidNoticeModel.of,
});

export const exitBidHall = socketCall(SocketMessageType.bidHallExit, { fields: () => HALL });

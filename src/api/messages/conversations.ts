import { type Infer, int, list, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import { SocketMessageType } from '#/network/socket_message';
import { socketAnswer, socketCall } from '../socket_call';

/** The kinds of conversations. `hhlx` contains these codes. */
export const ConversationKind = { system: '1', notice: '2', single: '3', group: '4' } as const;
export type ConversationKind = (typeof ConversationKind)[keyof typeof ConversationKind];

/** The topics of messages. `lx` contains these codes. */
export const NoticeKind = {
  system: 1,
  auctionReward: 2,
  auctionCancel: 3,
  rushOrder: 4,
  domainSell: 5,
  couponOutDate: 6,
  domainExchange: 7,
  pushSafe: 8,
  pushReceive: 9,
  creditReturn: 10,
  redemption: 11,
  soldOut: 12,
  surpass: 13,
  shopClose: 14,
  shopReOpen: 15,
  templateUnpass: 16,
  putInApply: 17,
  intoSuccess: 18,
  intoFail: 19,
  transferCode: 20,
  withdrawSuccess: 21,
  withdrawFail: 22,
  creditAdjust: 23,
  question: 24,
  pushReceiveSafe: 25,
  common: 26,
} as const;
export type NoticeKind = keyof typeof NoticeKind;

export const noticeKind = (lx: string): NoticeKind | undefined =>
  (Object.keys(NoticeKind) as NoticeKind[]).find((name) => String(NoticeKind[name]) === lx);

/**
 * A conversation with the name `hhmc`, the picture `hhtx`, `wds` unread messages, and the content `gxnr` of the newest
 * message.
 */
export const Conversation = record({
  ch: int,
  gxnr: record({ nr: text }),
  hhmc: text,
  wds: int,
  zd: int,
  uid: int,
  xid: int,
  gxbt: text,
  hhtx: text,
  gxsj: text,
  mdr: int,
  id: int,
  hhlx: int,
  gxuid: text,
  atts: text,
});
export type Conversation = Infer<typeof Conversation>;
export const ConversationsAnswer = socketAnswer(list(Conversation));

/** The content of a message. Which fields are filled depends on the topic. */
export const MessageContent = record({
  nr: text,
  ym: text,
  bz: text,
  /** The deadline for backorders. */
  scsj: text,
  /** The reason for a cancellation or a refund. */
  sclxsc: text,
  qian: text,
  uid: text,
  /** How many coupons expire soon. */
  num: text,
  /** The remark on the sale of a domain. */
  tudata: text,
  /** The id of the other account: it has given domains to the user, or received domains from the user. */
  puid: text,
  /** The domains that another account has given or received. */
  ymlb: text,
  /** The name of a registrant template. */
  mbmc: text,
  /** Why the server has closed a shop, taken a domain off sale, or refused a template. */
  sm: text,
  id: text,
  msg: text,
  /** The new credit limit. */
  xy: text,
  url: text,
  bt: text,
  tyrq: int,
});
export type MessageContent = Infer<typeof MessageContent>;

const withoutSlash = ({ url }: Pick<MessageContent, 'url'>): string => url.replace(/^\//, '');
/** Returns the address of the web page that a message links to. The prefix "./" prevents links to other sites. */
export const siteLink = (content: Pick<MessageContent, 'url'>): string =>
  new URL(`./${withoutSlash(content)}`, settings.API_URL).href;

/**
 * A message with the topic `lx`, the time `sj` and the content `nr`. Some messages have a title `bt`, a picture `tu`
 * and a link `url`.
 */
export const Message = record({
  bt: text,
  tu: text,
  nr: MessageContent,
  tx: text,
  cktu: int,
  chglyuid: text,
  lx: text,
  qid: text,
  uid: text,
  wzxx: record({ bt: text, img: text, ms: text }),
  mc: text,
  tucc: text,
  sj: text,
  jyglyuid: text,
  istjbq: int,
  id: text,
  height: text,
  ch: text,
  iszdybq: int,
  sjc: int,
  jyuid: text,
  issj: text,
  atuid: text,
  nc: text,
  shixiao: int,
  fsf: int,
  width: text,
  hhlx: int,
  url: text,
});
export type Message = Infer<typeof Message>;

/** One page of a conversation. `count` is the number of messages in the whole conversation. */
export const MessageList = record({
  gg: record({ ggnr: text, ggyd: int, gguid: text }),
  qrs: int,
  xxid: int,
  data: list(Message),
  hhmc: text,
  wds: int,
  shixiao: int,
  count: int,
  mdr: int,
  hhlx: int,
  jysc: int,
});
export const MessageListAnswer = socketAnswer(MessageList);

/**
 * A message that the server has pushed. The device shows a notification with the title `bt`. The message belongs to the
 * conversation `hhid` of the kind `hhlx`.
 */
export const ArrivedMessage = record({
  uid: text,
  tuid: text,
  bt: text,
  nr: MessageContent,
  lx: text,
  hhlx: text,
  sj: text,
  hhid: text,
  fuid: text,
  id: text,
  tu: text,
  url: text,
  fsf: text,
  tx: text,
  ch: text,
  mdr: text,
});
export type ArrivedMessage = Infer<typeof ArrivedMessage>;
export const ArrivedMessageAnswer = socketAnswer(ArrivedMessage);

/** Returns the id for the notification on the device. It has only 31 bits, because the system accepts no longer ids. */
export const notificationId = ({ id }: Pick<ArrivedMessage, 'id'>): number =>
  Number(BigInt.asUintN(31, BigInt(id.replace(/\D/g, ''))));

export const getConversations = socketCall(SocketMessageType.sessionList, {
  reply: ConversationsAnswer.parse,
});

/** Page 1 contains the newest messages. */
export const getMessages = socketCall(SocketMessageType.messageList, {
  fields: (hhid: string, hhlx: ConversationKind, page: number) => ({
    hhlx,
    page: String(page),
    wds: 'null',
    xxid: null,
    hhid,
  }),
  reply: MessageListAnswer.parse,
});

/** Marks all messages of a conversation as read. */
export const readConversation = socketCall(SocketMessageType.sessionEdit, {
  fields: (hhlx: ConversationKind, id: string) => ({ id, lx: '1', hhlx, zd: null, mdr: null, bz: null }),
});

export const readAllMessages = socketCall(SocketMessageType.messageReadAll);

/**
 * Changes the name that other users see in messages. Returns whether the server has changed the name, or `undefined` if
 * there is no reply.
 */
export const changeMessageName = socketCall(SocketMessageType.userEdit, {
  fields: (mc: string, uid: string) => ({ lx: '1', mc, uid }),
  reply: (json) => ('code' in json ? int(json.code) === 1 : undefined),
});

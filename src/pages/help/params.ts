import { optional, record, text } from '#/base/record';

/** The initial values of a new ticket. */
export const TicketParams = record({
  /** The name of the ticket type. It can be followed by a "：" and the subject of the ticket. */
  title: text,
  content: optional(text),
  /** The id of the shop that the user reports. */
  dpid: optional(text),
  /** The number of the settlement order that the ticket is about. */
  jsd: optional(text),
});

/** The exact names of the ticket types that other pages use to open a new ticket: `{ title: t(TICKETS.email) }`. */
export const TICKETS = {
  settlement: '结算异常申诉',
  credit: '信用额度',
  redemption: '过期赎回域名',
  cancellation: '注销账户',
  email: '修改邮箱',
  entry: 'CN入库权限',
  shop: '店铺违规信息举报',
} as const;

import { optional, record, text } from '#/base/record';

/** What a new ticket is about. */
export const TicketParams = record({
  /** The name of its type. */
  title: text,
  content: optional(text),
  /** The shop that breaks the rules. */
  dpid: optional(text),
  /** The number of the settlement order that went wrong. */
  jsd: optional(text),
});

/** Types of tickets that other pages open a new one with, by their exact names: `{ title: t(TICKETS.email) }`. */
export const TICKETS = {
  settlement: '结算异常申诉',
  credit: '信用额度',
  redemption: '过期赎回域名',
  cancellation: '注销账户',
  email: '修改邮箱',
  entry: 'CN入库权限',
  shop: '店铺违规信息举报',
} as const;

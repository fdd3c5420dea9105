import { optional, record, text } from '#/base/record';

/** What a new ticket is about. */
export const TicketPageParams = record({
  /** The name of its type. */
  title: text,
  content: optional(text),
  /** The shop that breaks the rules. */
  dpid: optional(text),
  /** The number of the settlement order that went wrong. */
  jsd: optional(text),
});

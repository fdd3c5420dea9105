import { record, text } from '#/base/record';

/** What a new ticket is about. */
export interface TicketPageParams {
  /** The name of its type. */
  readonly title: string;
  readonly content?: string;
  /** The shop that breaks the rules. */
  readonly dpid?: string;
  /** The number of the settlement order that went wrong. */
  readonly jsd?: string;
}
export const TicketPageParams = record<TicketPageParams>({
  title: text,
  content: text,
  dpid: text,
  jsd: text,
});

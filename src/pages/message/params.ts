import type { ImSessionType } from '#/api/ws/im';
import { record, text } from '#/base/record';

/** A conversation. One of a kind that this app doesn't know reads like a notice, "2". */
export interface MessageParams {
  readonly id: string;
  readonly title: string;
  readonly hhlx: ImSessionType;
}
const KINDS: readonly ImSessionType[] = ['1', '2', '3', '4'];
export const MessageParams = record<MessageParams>({
  id: text,
  title: text,
  hhlx: (value) => KINDS.find((kind) => kind === value) ?? '2',
});

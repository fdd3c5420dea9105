import type { ConversationKind } from '#/api/messages/conversations';
import { type Infer, oneOf, record, text } from '#/base/record';

/** A conversation. One of a kind that this app doesn't know reads like a notice, "2". */
export const ConversationParams = record({
  id: text,
  title: text,
  hhlx: oneOf<ConversationKind>('2', '1', '3', '4'),
});
export type ConversationParams = Infer<typeof ConversationParams>;

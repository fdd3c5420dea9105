import type { ConversationKind } from '#/api/messages/conversations';
import { type Infer, oneOf, record, text } from '#/base/record';

/** A conversation. If `hhlx` is an unknown kind, it is read as "2", a notice. */
export const ConversationParams = record({
  id: text,
  title: text,
  hhlx: oneOf<ConversationKind>('2', '1', '3', '4'),
});
export type ConversationParams = Infer<typeof ConversationParams>;

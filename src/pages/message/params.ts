import { ImSessionType } from '#/api/ws/im';
import { type Of, record, text } from '#/base/record';

/** A conversation of the kind `hhlx`; one that this app doesn't know reads like a notice. */
export const MessageParams = record({
  id: text,
  title: text,
  hhlx: (value): ImSessionType =>
    Object.values(ImSessionType).find((type) => type === value) ?? ImSessionType.notice,
});
export type MessageParams = Of<typeof MessageParams>;

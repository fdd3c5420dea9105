import { int, type Of, record, text } from '#/base/record';
import type { Slid } from '#/network/request';
import { call } from './call';

/** A picture with a gap, and the piece that belongs there. */
export const Puzzle = record({
  id: text,
  picture: text,
  piece: text,
  width: int,
  height: int,
  /** How far the piece stands below the picture's upper edge. */
  top: int,
});
export type Puzzle = Of<typeof Puzzle>;

/** What proves a solved puzzle; some pages give it as JSON. */
export const Proof = record({ code: text, sessionId: text });

export const getPuzzle = call('captcha/puzzle', { reply: ({ data }) => Puzzle(data) });

/** Nothing when the piece was slid beside its gap; that puzzle cannot be tried again. */
export const checkPuzzle = call('captcha/verify', {
  personal: true,
  fields: (id: string, distance: number) => ({ id, distance }),
  mayRefuse: true,
  reply: ({ data }): Slid | null => Proof(data),
});

/** A picture of characters to copy. The server expects those of the last one that it drew for this session. */
export const getCharacterPicture = call('xcode', {
  method: 'GET',
  fields: () => ({ fs: 160, nocache: Date.now() }),
  answer: 'bytes',
  reply: ({ data }) => data as Uint8Array<ArrayBuffer>,
});

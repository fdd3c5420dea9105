import { type Infer, int, record, text } from '#/base/record';
import { CaptchaProof } from '#/network/request';
import { call } from './call';

/** A slider captcha: a picture with a gap, and the piece that fits into the gap. */
export const Puzzle = record({
  id: text,
  picture: text,
  piece: text,
  width: int,
  height: int,
  /** The distance from the upper edge of the picture to the upper edge of the piece. */
  top: int,
});
export type Puzzle = Infer<typeof Puzzle>;

const getPuzzle = call('captcha/puzzle', { reply: ({ data }) => Puzzle(data) });

/** Returns `null` if the piece doesn't fit the gap. The same puzzle can't be tried again. */
const checkPuzzle = call('captcha/verify', {
  needsConsent: true,
  fields: (id: string, distance: number) => ({ id, distance }),
  returnRefusal: true,
  reply: ({ data }): CaptchaProof | null => CaptchaProof(data),
});

export const puzzles = { get: getPuzzle, check: checkPuzzle };
export type Puzzles = typeof puzzles;

/** Returns a picture with characters that the user has to type. Only the newest picture of the session is valid. */
export const getCharacterPicture = call('xcode', {
  canRetry: true,
  method: 'GET',
  fields: () => ({ fs: 160, nocache: Date.now() }),
  responseType: 'bytes',
  reply: ({ data }) => data as Uint8Array,
});

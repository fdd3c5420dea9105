import { type Infer, int, record, text } from '#/base/record';
import { CaptchaProof } from '#/network/request';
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
export type Puzzle = Infer<typeof Puzzle>;

const getPuzzle = call('captcha/puzzle', { reply: ({ data }) => Puzzle(data) });

/** Nothing when the piece was slid beside its gap; that puzzle cannot be tried again. */
const checkPuzzle = call('captcha/verify', {
  needsConsent: true,
  fields: (id: string, distance: number) => ({ id, distance }),
  returnRefusal: true,
  reply: ({ data }): CaptchaProof | null => CaptchaProof(data),
});

export const puzzles = { get: getPuzzle, check: checkPuzzle };
export type Puzzles = typeof puzzles;

/** A picture of characters to copy. The server expects those of the last one that it drew for this session. */
export const getCharacterPicture = call('xcode', {
  method: 'GET',
  fields: () => ({ fs: 160, nocache: Date.now() }),
  responseType: 'bytes',
  reply: ({ data }) => data as Uint8Array,
});

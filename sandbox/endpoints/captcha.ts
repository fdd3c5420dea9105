import { done, refused } from '../reply';
import type { OpenEndpoint } from './index';

/**
 * The slider captcha takes two requests:
 * 1. `captcha/puzzle` has no fields. Its reply has in `data`: the `picture` with a gap and the missing `piece`, both as
 * data URLs of PNG files; the picture's `width` and `height` in pixels; `top`, the distance of the piece from the upper
 * edge; and the puzzle's `id`. The piece starts at the left edge.
 * 2. `captcha/verify` takes this `id` and `distance`: how far the user moved the piece to the right, in pixels of the
 * picture. Its reply has `code` and `sessionId` in `data`. As JSON, the two are the `token` of the request that needs
 * the captcha. If the piece isn't on the gap, the request is refused, and the app needs a new puzzle.
 */
export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'captcha/puzzle': (world) => ({ ...done, data: world.captcha.puzzle() }),

  'captcha/verify': (world, { id = '', distance = '' }) => {
    const data = world.captcha.verify(id, Number(distance || NaN));
    return data ? { ...done, data } : refused('验证失败，请重试');
  },
};

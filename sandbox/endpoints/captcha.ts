import { done, refused } from '../reply';
import type { OpenEndpoint } from './index';

/**
 * The slider captcha takes two calls:
 * 1. `captcha/puzzle`, without fields, gives in `data` the `picture` with a gap and the missing `piece`, both as data
 *    URLs of PNG files, the picture's `width` and `height` in points, how far the piece stands below its upper edge
 *    (`top`), and the puzzle's `id`. The piece begins at the left edge.
 * 2. `captcha/verify` takes this `id` and, as `distance`, how many of the picture's points the piece was slid to the
 *    right. It gives `code` and `sessionId` in `data`: together, as JSON, they are the `token` of the request that asked
 *    for the captcha. A piece beside its gap is refused, and wants a new puzzle.
 */
export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'captcha/puzzle': (world) => ({ ...done, data: world.captcha.puzzle() }),

  'captcha/verify': (world, { id = '', distance = '' }) => {
    const data = world.captcha.verify(id, Number(distance || NaN));
    return data ? { ...done, data } : refused('验证失败，请重试');
  },
};

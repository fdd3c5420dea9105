import { done, refused } from '../reply';
import type { OpenEndpoint } from './index';

/**
 * The slider captcha takes two requests.
 *
 * `captcha/puzzle` has no fields. It returns in `data`:
 *   - `id`: the id of the puzzle
 *   - `picture` and `piece`: the picture with a gap and the missing piece, both as data URLs of PNG files
 *   - `width` and `height`: the size of the picture in pixels
 *   - `top`: the distance of the piece from the upper edge. The piece starts at the left edge.
 *
 * `captcha/verify` has the fields `id` and `distance`: how far the user moved the piece to the right, in pixels of the
 * picture. If the piece isn't on the gap, the request is refused, and the app needs a new puzzle. Otherwise it returns
 * `code` and `sessionId` in `data`. As JSON, these two are the `token` of the request that needs the captcha.
 */
export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'captcha/puzzle': (world) => ({ ...done, data: world.captcha.puzzle() }),

  'captcha/verify': (world, { id = '', distance = '' }) => {
    const data = world.captcha.verify(id, Number(distance || NaN));
    return data ? { ...done, data } : refused('验证失败，请重试');
  },
};

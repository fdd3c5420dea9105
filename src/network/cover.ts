import { t } from '#/base/texts';
import type { Step } from './request';

export interface CoverScreen {
  /** Covers the page with a text; the answer uncovers it. */
  cover(text: string): () => void;
}

/** Shows that a request is under way. What the server asks of the user meanwhile isn't covered. */
export const coverPage =
  (screen: CoverScreen): Step =>
  async (request, next) => {
    if (request.loading === undefined) return next(request);
    const uncover = screen.cover(t(request.loading));
    try {
      return await next(request);
    } finally {
      uncover();
    }
  };

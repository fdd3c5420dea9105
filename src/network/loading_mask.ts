import { t } from '#/base/i18n';
import type { Interceptor } from './request';

export interface LoadingUi {
  /** Covers the page with a text; the answer uncovers it. */
  showLoading(text: string): () => void;
}

/** Shows that a request is under way. What the server asks of the user meanwhile isn't covered. */
export const showLoadingMask =
  (screen: LoadingUi): Interceptor =>
  async (request, next) => {
    if (request.loading === undefined) return next(request);
    const uncover = screen.showLoading(t(request.loading));
    try {
      return await next(request);
    } finally {
      uncover();
    }
  };

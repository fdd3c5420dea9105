import { t } from '#/base/i18n';
import type { Interceptor } from './request';

export interface LoadingUi {
  /**
   * Covers the page with this `signal`, and shows a text. Returns the function that uncovers it. `canLeave` says whether
   * the back button of the page still works.
   */
  showLoading(
    text: string,
    options: { readonly canLeave: boolean; readonly signal: AbortSignal | undefined },
  ): () => void;
}

/**
 * Covers the page while a request with a `loading` text is running. The page is uncovered before the app shows a
 * captcha or another question of the server.
 */
export const showLoadingMask =
  (screen: LoadingUi): Interceptor =>
  async (request, next) => {
    const { loading, idempotencyKey, signal } = request;
    if (loading === undefined || signal?.aborted) return next(request);
    const uncover = screen.showLoading(t(loading), { canLeave: !idempotencyKey, signal });
    try {
      return await next(request);
    } finally {
      uncover();
    }
  };

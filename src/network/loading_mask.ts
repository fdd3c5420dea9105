import { t } from '#/base/i18n';
import type { Interceptor } from './request';

export interface LoadingUi {
  /**
   * Covers the page and shows a text. Returns the function that uncovers it. `canLeave` says whether the back button of
   * the page still works.
   */
  showLoading(text: string, options: { readonly canLeave: boolean }): () => void;
}

/**
 * Covers the page while a request with a `loading` text is running. The page is uncovered before the app shows a
 * captcha or another question of the server.
 */
export const showLoadingMask =
  (screen: LoadingUi): Interceptor =>
  async (request, next) => {
    if (request.loading === undefined) return next(request);
    const uncover = screen.showLoading(t(request.loading), { canLeave: !request.idempotencyKey });
    try {
      return await next(request);
    } finally {
      uncover();
    }
  };

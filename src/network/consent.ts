import { Cancelled } from '#/base/failure';
import { appState } from '#/storage';
import type { Interceptor } from './request';

export interface ConsentUi {
  /** Asks the user to accept the privacy agreement. */
  showPrivacyDialog(): unknown;
}

/**
 * Does nothing if the user has accepted the privacy agreement. Otherwise shows the agreement and throws, which ends the
 * operation.
 */
export function requireConsent(screen: ConsentUi): void {
  if (appState.hasConsent) return;
  screen.showPrivacyDialog();
  throw new Cancelled();
}

/**
 * Shows the privacy agreement before a request that contains personal data, if the user hasn't accepted the agreement
 * yet. So pages don't have to check this themselves.
 */
export const checkConsent =
  (screen: ConsentUi): Interceptor =>
  async (request, next) => {
    if (request.needsConsent) requireConsent(screen);
    return next(request);
  };

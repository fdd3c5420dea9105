import { Cancelled } from '#/base/failure';
import { appState } from '#/storage';
import type { Interceptor } from './request';

export interface ConsentUi {
  /** Asks the user to accept the privacy agreement. */
  showPrivacyDialog(): unknown;
}

/** Ends what only starts once the user has accepted the privacy agreement, and asks a visitor for that. */
export function requireConsent(screen: ConsentUi): void {
  if (appState.hasConsent) return;
  screen.showPrivacyDialog();
  throw new Cancelled();
}

/** Whatever tells who the user is needs consent, on whichever page it is sent. */
export const checkConsent =
  (screen: ConsentUi): Interceptor =>
  async (request, next) => {
    if (request.needsConsent) requireConsent(screen);
    return next(request);
  };

import { Interrupted } from '#/base/failure';
import { appState } from '#/storage';
import type { Step } from './request';

export interface ConsentScreen {
  /** Asks the user to accept the privacy agreement. */
  showAppGrantDialog(): unknown;
}

/** Ends what only starts once the user has accepted the privacy agreement, and asks a visitor for that. */
export function needConsent(screen: ConsentScreen): void {
  if (appState.isAppGranted) return;
  screen.showAppGrantDialog();
  throw new Interrupted();
}

/** Whatever tells who the user is needs consent, on whichever page it is sent. */
export const askConsent =
  (screen: ConsentScreen): Step =>
  async (request, next) => {
    if (request.personal) needConsent(screen);
    return next(request);
  };

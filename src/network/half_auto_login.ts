type HalfAutoLoginState =
  | 'none'
  | 'captchaShown'
  | 'completed'
  | 'cancelled'
  | 'manualLogin'
  | 'manualLogout';

/**
 * How far the app got with signing in again by itself, after the server has forgotten the session. Once the user has
 * stopped it, by closing its captcha or by signing in or out by hand, it rests until the next successful sign-in.
 */
export class HalfAutoLoginManager {
  state: HalfAutoLoginState = 'none';

  /** Moves on where that is allowed, and stays otherwise. */
  updateState(target: HalfAutoLoginState): void {
    const allowed: readonly HalfAutoLoginState[] =
      this.state === 'none'
        ? ['captchaShown', 'completed', 'manualLogin', 'manualLogout']
        : this.state === 'captchaShown'
          ? ['cancelled', 'completed']
          : ['none'];
    if (allowed.includes(target)) this.state = target;
  }

  markCanceled(): void {
    this.updateState('cancelled');
  }
  markManualLogin(): void {
    this.updateState('manualLogin');
  }
  markManualLogout(): void {
    this.updateState('manualLogout');
  }
  /** The server doesn't take what the device remembers. */
  stop(): void {
    this.state = 'cancelled';
  }
  reset(): void {
    this.state = 'none';
  }

  /** Whether the user has stopped it. */
  get blocked(): boolean {
    return ['cancelled', 'manualLogin', 'manualLogout'].includes(this.state);
  }
}

export const halfAutoLogin = new HalfAutoLoginManager();

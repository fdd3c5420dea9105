/** Where each state can be reached from. */
const FROM = {
  captchaShown: 'none',
  cancelled: 'captchaShown',
  manualLogin: 'none',
  manualLogout: 'none',
} as const;
type SilentSignInState = 'none' | keyof typeof FROM;

/**
 * How far the app got with signing in again by itself, after the server has forgotten the session. Once the user has
 * stopped it, by closing its captcha or by signing in or out by hand, it rests until the next successful sign-in.
 */
class SilentSignIn {
  state: SilentSignInState = 'none';

  /** Moves on where that is allowed, and stays otherwise. */
  updateState(target: keyof typeof FROM): void {
    if (this.state === FROM[target]) this.state = target;
  }

  /** The server doesn't take what the device remembers. */
  stop(): void {
    this.state = 'cancelled';
  }
  reset(): void {
    this.state = 'none';
  }

  /** Whether the user has stopped it. */
  get isBlocked(): boolean {
    return this.state !== 'none' && this.state !== 'captchaShown';
  }
}

export const silentSignIn = new SilentSignIn();

/** For each new state, the state that must come before it. `updateState` ignores all other changes. */
const FROM = {
  sessionLost: 'none',
  cancelled: 'sessionLost',
  manualLogin: 'none',
  manualLogout: 'none',
} as const;
type SilentSignInState = 'none' | keyof typeof FROM;

/**
 * Decides whether the app signs in automatically when the session has expired. A captcha stops the automatic sign-in,
 * and so does the user by signing in or out. It then stays off until `reset` is called.
 */
class SilentSignIn {
  state: SilentSignInState = 'none';

  /** Changes the state to `target`. Does nothing if the current state isn't the one that `FROM` requires. */
  updateState(target: keyof typeof FROM): void {
    if (this.state === FROM[target]) this.state = target;
  }

  /** Turns the automatic sign-in off, whatever the current state is. */
  stop(): void {
    this.state = 'cancelled';
  }
  reset(): void {
    this.state = 'none';
  }

  /** Whether the automatic sign-in is off. */
  get isBlocked(): boolean {
    return this.state !== 'none' && this.state !== 'sessionLost';
  }
}

export const silentSignIn = new SilentSignIn();

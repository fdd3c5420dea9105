import type { CaptchaProof } from '#/network/request';
import { state } from '#/state';

/** The state of the slider captcha in a form. */
export class Slider {
  /** The number of the current attempt. Each attempt needs a new solution. */
  @state accessor attempt = 0;
  isDone = false;
  private captchaProof: CaptchaProof | undefined;

  done(captchaProof: CaptchaProof): void {
    this.isDone = true;
    this.captchaProof = captchaProof;
  }

  /**
   * Returns the proof that the user has solved the captcha. The server accepts a proof only once, so the next call
   * returns undefined.
   */
  take(): CaptchaProof | undefined {
    const { captchaProof } = this;
    this.captchaProof = undefined;
    return captchaProof;
  }

  reset(): void {
    this.attempt++;
    this.isDone = false;
    this.captchaProof = undefined;
  }
}

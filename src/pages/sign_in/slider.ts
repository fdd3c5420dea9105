import type { CaptchaProof } from '#/network/request';
import { state } from '#/state';

/** The captcha of a form. */
export class Slider {
  /** Each attempt has a captcha of its own: this is its key. */
  @state accessor attempt = 0;
  isDone = false;
  private captchaProof: CaptchaProof | undefined;

  done(captchaProof: CaptchaProof): void {
    this.isDone = true;
    this.captchaProof = captchaProof;
  }

  /** What proves the slide; it counts for one request. */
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

import type { Slid } from '#/network/request';
import { state } from '#/state';

/** The captcha of a form. */
export class Slider {
  /** Each attempt has a captcha of its own: this is its key. */
  @state accessor attempt = 0;
  isDone = false;
  private slid: Slid | undefined;

  done(slid: Slid): void {
    this.isDone = true;
    this.slid = slid;
  }

  /** What proves the slide; it counts for one request. */
  take(): Slid | undefined {
    const { slid } = this;
    this.slid = undefined;
    return slid;
  }

  reset(): void {
    this.attempt++;
    this.isDone = false;
    this.slid = undefined;
  }
}

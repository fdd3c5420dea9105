import { useEffect } from 'preact/hooks';
import { verifyImg } from '#/api/captcha';
import { t } from '#/base/texts';
import { state } from '#/state/state';
import css from './img_captcha.module.css';

/** The picture whose characters the user copies into a form. It belongs to the form's logic, which renews it. */
export class ImgCaptchaController {
  /** Empty until the first one is there; a failure leaves the old one. */
  @state accessor picture = '';
  private asked = 0;

  /** The server expects the characters of the last picture asked for, whatever arrives last. */
  async loadCaptcha(): Promise<void> {
    const mine = ++this.asked;
    const bytes = await verifyImg();
    if (mine !== this.asked) return;
    URL.revokeObjectURL(this.picture);
    this.picture = URL.createObjectURL(new Blob([bytes]));
  }
}

/** A tap asks for another picture. */
export function ImgCaptcha({ controller }: { readonly controller: ImgCaptchaController }) {
  useEffect(() => void controller.loadCaptcha(), [controller]);
  return (
    <button
      type="button"
      class={css.captcha}
      aria-label={t('换一张')}
      onClick={() => controller.loadCaptcha()}
    >
      {controller.picture && <img src={controller.picture} alt={t('验证码')} />}
    </button>
  );
}

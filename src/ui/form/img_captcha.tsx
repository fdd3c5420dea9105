import { useEffect } from 'preact/hooks';
import { t } from '#/base/i18n';
import { toBase64 } from '#/platform/base64';
import { state } from '#/state/state';
import css from './img_captcha.module.css';

/** The picture whose characters the user copies into a form. It belongs to the form's logic, which renews it. */
export class ImgCaptchaLogic {
  /** Empty until the first one is there; a failure leaves the old one. */
  @state accessor picture = '';
  private asked = 0;

  constructor(private readonly draw: () => Promise<Uint8Array>) {}

  /** The server expects the characters of the last picture asked for, whatever arrives last. */
  async renew(): Promise<void> {
    const mine = ++this.asked;
    const bytes = await this.draw();
    if (mine === this.asked) this.picture = `data:image/png;base64,${toBase64(bytes)}`;
  }
}

/** A tap asks for another picture. */
export function ImgCaptcha({ of: captcha }: { readonly of: ImgCaptchaLogic }) {
  useEffect(() => void captcha.renew(), [captcha]);
  return (
    <button type="button" class={css.captcha} aria-label={t('换一张')} onClick={() => captcha.renew()}>
      {captcha.picture && <img src={captcha.picture} alt={t('验证码')} />}
    </button>
  );
}

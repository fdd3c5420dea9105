import { useEffect } from 'preact/hooks';
import { t } from '#/base/i18n';
import { toBase64 } from '#/platform/base64';
import { state } from '#/state/state';
import css from './img_captcha.module.css';

/**
 * A picture of characters that the user has to type into a form. It is a part of the form's logic, which can request a
 * new picture.
 */
export class ImgCaptchaLogic {
  /**
   * The picture as a data URL. Empty until the first picture has loaded. If a later load fails, the old picture stays.
   */
  @state accessor picture = '';
  private asked = 0;

  constructor(private readonly draw: () => Promise<Uint8Array>) {}

  /**
   * Requests a new picture. The server expects the characters of the last requested picture. So the reply to an older
   * request is ignored, even if it arrives last.
   */
  async renew(): Promise<void> {
    const mine = ++this.asked;
    const bytes = await this.draw();
    if (mine === this.asked) this.picture = `data:image/png;base64,${toBase64(bytes)}`;
  }
}

/** Shows the captcha picture. A tap requests a new one. */
export function ImgCaptcha({ of: captcha }: { readonly of: ImgCaptchaLogic }) {
  useEffect(() => void captcha.renew(), [captcha]);
  return (
    <button type="button" class={css.captcha} aria-label={t('换一张')} onClick={() => captcha.renew()}>
      {captcha.picture && <img src={captcha.picture} alt={t('验证码')} />}
    </button>
  );
}

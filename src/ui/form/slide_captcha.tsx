import { useEffect, useMemo, useRef } from 'preact/hooks';
import { t } from '#/base/i18n';
import { loadCaptchaPage } from '#/network/captcha_page';
import { CaptchaProof } from '#/network/request';
import { Resource } from '#/state/resource';
import { showModal } from '../dialog/dialog';
import { ResourcePart } from '../page/resource_part';
import css from './slide_captcha.module.css';

/** Shows a captcha. Resolves with the proof that it was solved, or with undefined if the user closes it. */
export const showCaptcha = (signal?: AbortSignal): Promise<CaptchaProof | undefined> =>
  showModal<CaptchaProof>(
    'dialog',
    (close) => (
      <div class={css.dialog}>
        <h2>{t('安全验证')}</h2>
        <p>{t('为保护您的账号安全，请完成下方验证操作')}</p>
        <SlideCaptcha onSolved={close} />
      </div>
    ),
    { closeOnMaskTap: true, signal },
  );

interface SlideCaptchaProps {
  /** Called with the proof that the captcha was solved. The server accepts a proof only once. */
  readonly onSolved: (captchaProof: CaptchaProof) => unknown;
  /** The number of the current attempt. If it changes, the user has to solve the captcha again. */
  readonly attempt?: number;
}

/** A message of the captcha page. It contains the proof, or says that the page can't be used. */
interface PageMessage {
  readonly getSlideData?: unknown;
  readonly hasFailed?: boolean;
}

/** The captcha page of the server. */
export function SlideCaptcha({ onSolved, attempt }: SlideCaptchaProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const page = useMemo(() => new Resource({ load: loadCaptchaPage }), []);
  useEffect(() => {
    const take = ({ source, data }: MessageEvent<PageMessage | null>) => {
      if (!frame.current || source !== frame.current.contentWindow) return;
      if (data?.hasFailed) [page.value, page.failed] = [undefined, 'all'];
      const proof = data?.getSlideData;
      const captchaProof = CaptchaProof(Array.isArray(proof) ? proof[0] : proof);
      if (captchaProof) onSolved(captchaProof);
    };
    addEventListener('message', take);
    return () => removeEventListener('message', take);
  }, [onSolved]);
  useEffect(() => {
    if (attempt) frame.current?.contentWindow?.postMessage('reset', '*');
  }, [attempt]);
  return (
    <ResourcePart of={page} height={50}>
      {(address) => (
        <iframe
          ref={frame}
          class={css.page}
          src={address}
          title={t('安全验证')}
          scrolling="no"
          sandbox="allow-scripts allow-same-origin allow-forms"
        />
      )}
    </ResourcePart>
  );
}

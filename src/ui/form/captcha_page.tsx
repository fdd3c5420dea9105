import { useEffect, useRef } from 'preact/hooks';
import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { CaptchaProof } from '#/network/request';
import css from './captcha_page.module.css';

interface CaptchaPageProps {
  readonly address: string;
  readonly onSolved: (captchaProof: CaptchaProof) => unknown;
}

/**
 * Shows a captcha page of the server, for deployments that have their own captcha. Once the page has loaded, it gets
 * its configuration as a message `{ initConfig }`. When the captcha is solved, the page sends the proof to the app as a
 * message `{ getSlideData }`.
 */
export function CaptchaPage({ address, onSolved }: CaptchaPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  useEffect(() => {
    const take = ({ source, origin, data }: MessageEvent) => {
      if (source !== frame.current?.contentWindow || origin !== new URL(address).origin) return;
      const proof = (data as { getSlideData?: unknown } | null)?.getSlideData;
      const captchaProof = CaptchaProof(Array.isArray(proof) ? proof[0] : proof);
      if (captchaProof) onSolved(captchaProof);
    };
    addEventListener('message', take);
    return () => removeEventListener('message', take);
  }, [address, onSolved]);

  const configure = () => {
    const initConfig = {
      apiEndpoint: settings.API_URL,
      width: frame.current!.clientWidth,
      height: frame.current!.clientHeight,
      primaryColor: '#1F70EB',
      loadingColor: '#1F70EB',
    };
    frame.current!.contentWindow!.postMessage({ initConfig }, new URL(address).origin);
  };
  return (
    <iframe
      ref={frame}
      class={css.page}
      src={address}
      title={t('安全验证')}
      sandbox="allow-scripts allow-same-origin"
      onLoad={configure}
    />
  );
}

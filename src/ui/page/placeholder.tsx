import { useEffect, useState } from 'preact/hooks';
import { hkString, t } from '#/base/texts';
import { Button } from '../basic/button';
import { Picture } from '../basic/picture';
import { Spinner } from '../basic/spinner';
import { imgNetworkError, imgNoData } from '../pictures';
import { Formatted } from '../text/formatted';
import css from './placeholder.module.css';

interface PlaceholderProps {
  readonly title: string;
  readonly text?: string;
  readonly picture?: string;
  /** Offers to load again. */
  readonly onRetry?: () => unknown;
}

/** Stands where a page has nothing to show: what it is, why, and a button if that helps. */
export const Placeholder = ({ title, text, picture, onRetry }: PlaceholderProps) => (
  <div class={css.placeholder}>
    {picture && <Picture of={picture} size={98} />}
    <strong>{title}</strong>
    {text && <Formatted text={text} size={12} />}
    {onRetry && (
      <div class={css.retry}>
        <Button wide onTap={onRetry}>
          {t('重新加载')}
        </Button>
      </div>
    )}
  </div>
);

export const NoData = () => (
  <Placeholder picture={imgNoData} title={t('暂无数据')} text={t('没有找到您想要的内容')} />
);

export const Offline = ({ onRetry }: Pick<PlaceholderProps, 'onRetry'>) => (
  <Placeholder
    picture={imgNetworkError}
    title={t('你的网络未成功连接')}
    text={t('请开启网络或切换网络后再刷新重试')}
    onRetry={onRetry}
  />
);

interface LoadFailedProps extends Pick<PlaceholderProps, 'onRetry'> {
  readonly why?: string;
}

export const LoadFailed = ({ why, onRetry }: LoadFailedProps) => (
  <Placeholder
    picture={imgNetworkError}
    title={t('加载失败')}
    text={why && hkString(why)}
    onRetry={onRetry}
  />
);

/** The widths of names and what stands below them. */
const BONES = [
  ['56%', '30%'],
  ['44%', '38%'],
  ['62%', '24%'],
  ['38%', '34%'],
  ['50%', '28%'],
] as const;

const AT_ONCE_MS = 100;

/** Stands for the rows that are on their way, unless they come at once. */
export function Bones() {
  const [shown, show] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => show(true), AT_ONCE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!shown) return null;
  return (
    <div class={css.bones} role="status">
      <p>
        <Spinner />
        {t('加载中...')}
        <small>{t('请稍等片刻')}</small>
      </p>
      {BONES.map(([name, more]) => (
        <div key={name}>
          <i style={{ width: name }} />
          <i style={{ width: more }} />
        </div>
      ))}
    </div>
  );
}

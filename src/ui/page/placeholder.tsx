import { hkString, t } from '#/base/texts';
import { Button } from '../basic/button';
import { Picture } from '../basic/picture';
import { imgNetworkError, imgNoData, waves } from '../pictures';
import { Formatted } from '../text/formatted';
import css from './placeholder.module.css';

interface PlaceholderProps {
  readonly title: string;
  readonly text?: string;
  /** Of what is missing; waves go out from it. */
  readonly picture?: string;
  /** Offers to load again. */
  readonly onRetry?: () => unknown;
}

/** Stands where a page has nothing to show: what it is, why, and a button if that helps. */
export const Placeholder = ({ title, text, picture, onRetry }: PlaceholderProps) => (
  <div class={css.placeholder}>
    {picture && (
      <div class={css.picture}>
        <div class={css.waves}>
          <Picture of={waves} size={400} />
        </div>
        <Picture of={picture} size={40} />
      </div>
    )}
    <strong>{title}</strong>
    {text && <Formatted text={text} size={12} />}
    {onRetry && (
      <div class={css.retry}>
        <Button look="plain" onTap={onRetry}>
          {t('重新加载')}
        </Button>
      </div>
    )}
  </div>
);

export const NoData = () => (
  <Placeholder picture={imgNoData} title={t('暂无数据')} text={t('没有找到您想要的内容')} />
);

export const Offline = () => (
  <Placeholder
    picture={imgNetworkError}
    title={t('你的网络未成功连接')}
    text={t('请开启网络或切换网络后再刷新重试')}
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

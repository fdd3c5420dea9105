import { t, tServer } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { imgNetworkError, imgNoData, waves } from '../pictures';
import { SafeHtml } from '../text/safe_html';
import css from './empty_state.module.css';

interface EmptyStateProps {
  readonly title: string;
  readonly text?: string;
  /** An icon for the missing content. Without an icon, the decoration around it is left out too. */
  readonly picture?: string;
  /** Called when the user taps "重新加载". Without this handler there is no such button. */
  readonly onRetry?: () => unknown;
  /** Replaces the text "重新加载". */
  readonly retryText?: string;
}

/** The view of a page without content: a title, a reason, and a button to load again if `onRetry` is set. */
export const EmptyState = ({ title, text, picture, onRetry, retryText }: EmptyStateProps) => (
  <div class={css.placeholder}>
    {picture && (
      <div class={css.picture}>
        <div class={css.waves}>
          <Icon of={waves} size={400} />
        </div>
        <Icon of={picture} size={40} />
      </div>
    )}
    <strong>{title}</strong>
    {text && <SafeHtml text={text} size={12} />}
    {onRetry && (
      <div class={css.retry}>
        <Button variant="plain" onTap={onRetry}>
          {retryText ?? t('重新加载')}
        </Button>
      </div>
    )}
  </div>
);

export const NoData = () => (
  <EmptyState picture={imgNoData} title={t('暂无数据')} text={t('没有找到您想要的内容')} />
);

export const Offline = () => (
  <EmptyState
    picture={imgNetworkError}
    title={t('你的网络未成功连接')}
    text={t('请开启网络或切换网络后再刷新重试')}
  />
);

interface LoadFailedProps extends Pick<EmptyStateProps, 'onRetry'> {
  readonly reason?: string;
}

export const LoadFailed = ({ reason, onRetry }: LoadFailedProps) => (
  <EmptyState
    picture={imgNetworkError}
    title={t('加载失败')}
    text={reason && tServer(reason)}
    onRetry={onRetry}
  />
);

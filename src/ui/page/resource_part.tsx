import type { ComponentChildren } from 'preact';
import { t, tServer } from '#/base/i18n';
import { isOnline } from '#/platform/device';
import type { Resource } from '#/state/resource';
import { Row } from '../basic/layout';
import { Link } from '../text/link';
import { SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import { Skeleton, type SkeletonProps } from './skeleton';
import css from './skeleton.module.css';
import { useAutoLoad } from './use_auto_load';

interface ResourcePartProps<Value> {
  readonly of: Resource<Value>;
  /**
   * The expected height of the content in pixels. It is reserved until the value is loaded, also after a failure, so
   * that the content below doesn't move.
   */
  readonly height: number;
  /** By default, lines with a label and a value fill the height. */
  readonly skeleton?: SkeletonProps;
  readonly children: (value: Value) => ComponentChildren;
}

/**
 * Shows the value of a resource as a part of a page. While it is loading, a skeleton takes its place. If it has failed,
 * one line says so.
 */
export function ResourcePart<Value>({ of: loaded, height, skeleton, children }: ResourcePartProps<Value>) {
  useAutoLoad(loaded, true);
  const { value, failed, failure } = loaded;
  if (value !== undefined) return <>{children(value)}</>;
  return (
    <div class={css.part} style={{ minHeight: height }}>
      {!isOnline.value ? (
        <Row justify="center">
          <Text size={13} tone="subtitle">
            {t('你的网络未成功连接')}
          </Text>
        </Row>
      ) : failed ? (
        <Row gap={8} justify="center" padding={[0, 16]} wrap>
          <SafeHtml text={tServer(failure?.message ?? '') || t('加载失败')} size={13} />
          <Text size={13}>
            <Link onTap={() => loaded.refresh()}>{t('重新加载')}</Link>
          </Text>
        </Row>
      ) : (
        <Skeleton of="lines" count={Math.max(1, Math.round(height / LINE_PX))} {...skeleton} />
      )}
    </div>
  );
}

/** The usual height of a row in a card. */
const LINE_PX = 52;

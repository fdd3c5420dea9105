import type { ComponentChildren } from 'preact';
import { t, tServer } from '#/base/i18n';
import { isOnline } from '#/platform/device';
import type { Resource } from '#/state/resource';
import { Row } from '../basic/layout';
import { Link } from '../text/link';
import { SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import { Skeleton } from './skeleton';
import css from './skeleton.module.css';
import { useAutoLoad } from './use_auto_load';

interface ResourcePartProps<Value> {
  readonly of: Resource<Value>;
  /**
   * The expected height of the content in pixels. This space is reserved until the value is loaded, so that the content
   * below doesn't move. It also stays reserved after a failure. By default the content is one line, such as the value
   * of a `FormRow`.
   */
  readonly height?: number;
  /**
   * The view while the value is loading. By default, placeholders for lines with a label and a value fill the height.
   */
  readonly skeleton?: ComponentChildren;
  readonly children: (value: Value) => ComponentChildren;
}

/**
 * Shows the value of a resource as a part of a page. Shows a skeleton while the value is loading. If loading fails,
 * shows the reason and a link to try again.
 */
export function ResourcePart<Value>({ of: loaded, height, skeleton, children }: ResourcePartProps<Value>) {
  useAutoLoad(loaded, true);
  const { value, failed, failure } = loaded;
  if (value !== undefined) return <>{children(value)}</>;
  const isLine = height === undefined;
  const view = () => {
    if (isOnline.value && !failed)
      return (
        skeleton ?? <Skeleton {...(isLine ? { of: 'value' } : { of: 'lines', count: rowsIn(height) })} />
      );
    const reason = isOnline.value
      ? tServer(failure?.message ?? '') || t('加载失败')
      : t('你的网络未成功连接');
    return (
      <Row gap={8} justify={isLine ? 'end' : 'center'} padding={isLine ? 0 : [spaceAbove(height), 16]} wrap>
        <SafeHtml text={reason} size={13} />
        {isOnline.value && (
          <Text size={13}>
            <Link onTap={() => loaded.refresh()}>{t('重新加载')}</Link>
          </Text>
        )}
      </Row>
    );
  };
  return (
    <div class={css.part} style={{ minHeight: height }} aria-busy={isOnline.value && !failed}>
      {view()}
    </div>
  );
}

/**
 * Returns the space above the reason why the loading has failed. The reason is in the middle if the reserved space is
 * low. Otherwise, it stays near the top, where the user can see it.
 */
const spaceAbove = (height: number) => Math.max(0, Math.min(height, 160) / 2 - 18);

/** Returns how many rows of a card fit into `height`. At least one. */
const rowsIn = (height: number) => Math.max(1, Math.round(height / 52));

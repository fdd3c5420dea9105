import type { ComponentChildren } from 'preact';
import { hkString, t } from '#/base/texts';
import type { Loaded } from '#/state/loaded';
import { Row } from '../basic/layout';
import { Spinner } from '../basic/spinner';
import { Formatted } from '../text/formatted';
import { Link } from '../text/link';
import { Text } from '../text/text';
import { useLoading } from './use_loading';

interface LoadedPartProps<Value> {
  readonly of: Loaded<Value>;
  readonly children: (value: Value) => ComponentChildren;
}

/** A value as a part of a card: one line stands for it while it loads, and says why it isn't there. */
export function LoadedPart<Value>({ of: loaded, children }: LoadedPartProps<Value>) {
  useLoading(loaded, true);
  const { value, failed, failure } = loaded;
  if (value !== undefined) return <>{children(value)}</>;
  return (
    <Row gap={8} at="center" pad={[14, 0]}>
      {failed ? (
        <>
          <Formatted text={hkString(failure?.message ?? '') || t('加载失败')} size={13} />
          <Text size={13}>
            <Link onTap={() => loaded.refresh()}>{t('重新加载')}</Link>
          </Text>
        </>
      ) : (
        <>
          <Spinner />
          <Text size={13} tone="subtitle">
            {t('加载中...')}
          </Text>
        </>
      )}
    </Row>
  );
}

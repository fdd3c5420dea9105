import type { ComponentChildren } from 'preact';
import { t, tServer } from '#/base/i18n';
import type { Resource } from '#/state/resource';
import { Row } from '../basic/layout';
import { Spinner } from '../basic/spinner';
import { Link } from '../text/link';
import { SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import { useAutoLoad } from './use_auto_load';

interface ResourcePartProps<Value> {
  readonly of: Resource<Value>;
  readonly children: (value: Value) => ComponentChildren;
}

/** Shows the value of a resource as a part of a card. While it is loading, or if it has failed, one line says so. */
export function ResourcePart<Value>({ of: loaded, children }: ResourcePartProps<Value>) {
  useAutoLoad(loaded, true);
  const { value, failed, failure } = loaded;
  if (value !== undefined) return <>{children(value)}</>;
  return (
    <Row gap={8} justify="center" padding={[14, 0]}>
      {failed ? (
        <>
          <SafeHtml text={tServer(failure?.message ?? '') || t('加载失败')} size={13} />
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

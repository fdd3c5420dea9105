import { t } from '#/base/i18n';
import { Column } from '../basic/layout';
import { inTone, SafeHtml } from '../text/safe_html';

interface BatchSummaryProps {
  readonly all: number;
  readonly good: number;
  readonly bad: number;
  /** The number of items whose result is unknown: the server may have processed them. 0 by default. */
  readonly unknown?: number;
  /** The unit of the counted items. By default they are domains. */
  readonly unit?: string;
  /** Sentences about results that only some batches have, such as domains that were ordered before. */
  readonly more?: readonly string[];
}

/** The result of a batch in a few sentences. */
export function BatchSummary({
  all,
  good,
  bad,
  unknown = 0,
  unit = t('个域名'),
  more = [],
}: BatchSummaryProps) {
  const lines = [
    t('本次操作完毕，共操作{all}{unit}，\n其中操作成功{good}{unit}，操作失败{bad}{unit}。', {
      all: inTone('link', all),
      good: inTone('success', good),
      bad: inTone('error', bad),
      unit,
    }),
    ...more,
    unknown > 0 &&
      t('{count}{unit}的结果未知，请先查看是否已成功', { count: inTone('warning', unknown), unit }),
  ];
  return (
    <Column padding={[10, 16]}>
      <SafeHtml text={lines.filter(Boolean).join('\n').replaceAll('\n', '<br>')} size={12} lineHeight={18} />
    </Column>
  );
}

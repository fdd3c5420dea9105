import { t } from '#/base/i18n';
import { Column } from '../basic/layout';
import { inTone, SafeHtml } from '../text/safe_html';

interface BatchSummaryProps {
  readonly all: number;
  readonly good: number;
  readonly bad: number;
  /** The server may have done them: no answer came. */
  readonly unknown?: number;
  /** What is counted, when the items aren't domains. */
  readonly unit?: string;
  /** Ends that only some batches know, such as what was ordered before. */
  readonly more?: readonly string[];
}

/** How a batch has ended, in a sentence. */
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

import type { ListingDraft } from '#/api/selling/publish';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { Column, DomainName, Text } from '#/ui';
import { numberIn } from './listing_edit';

interface PublishPriceWarningItem {
  readonly row: ListingDraft;
  readonly message: string;
}

/**
 * Returns a warning for each price that is at least `percent` percent lower than before, and for each price below the
 * cost. If `percent` is 0, only the cost counts.
 */
export function buildPriceWarningItems(
  rows: readonly ListingDraft[],
  percent: number,
): readonly PublishPriceWarningItem[] {
  return rows.flatMap((row) => {
    const [old, now, cost] = [numberIn(row.originalPrice), numberIn(row.qian), numberIn(row.zu)];
    const falls = percent > 0 && old > 0 && (old - now) * 100 >= percent * old;
    const messages = [
      falls && t('出售价格低于原出售价格的{percent}%', { percent: Number(percent.toFixed(2)) }),
      now < cost && t('出售价格低于成本价格'),
    ];
    return messages.flatMap((message) => (message ? [{ row, message }] : []));
  });
}

export const PriceWarnings = ({ of: items }: { readonly of: readonly PublishPriceWarningItem[] }) => (
  <Column gap={10}>
    {items.map(({ row, message }) => (
      <Column key={row.ym + message}>
        <DomainName name={toDisplayDomain(row.ym) || '-'} size={14} />
        <Text size={13} tone="error-text">
          {message}
        </Text>
      </Column>
    ))}
  </Column>
);

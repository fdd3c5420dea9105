import { getRegistrationStart, registrationNews, type SuffixPrice } from '#/api/registration';
import { showAmount } from '#/base/money';
import { t } from '#/base/texts';
import { PagedList } from '#/state';
import { Picture, Text, PriceRow } from '#/ui';
import { domainRegisterIconCu } from '#/ui/pictures';

/** What each ending costs; beside that, who has registered something a moment ago. */
export const priceList = () =>
  new PagedList({
    load: async (_, __: void, manner) => {
      const { ymjg: rows, last_reg } = await getRegistrationStart.with(manner)();
      return { rows, total: rows.length, extra: last_reg.map(registrationNews) };
    },
    key: ({ id, hz }) => `${id} ${hz}`,
  });

interface SuffixPriceRowProps {
  readonly of: Pick<PagedList<SuffixPrice>, 'rows'>;
  readonly row: SuffixPrice;
}

export function SuffixPriceRow({ of: list, row }: SuffixPriceRowProps) {
  const { hz, cx, zcjg, xfjg } = row;
  const renewal = showAmount(xfjg) + t('元/年');
  return (
    <PriceRow
      grey={list.rows.indexOf(row) % 2 === 0}
      cells={[
        <>
          .{hz} {cx !== 0 && <Picture of={domainRegisterIconCu} size={18} />}
        </>,
        <>
          <Text size={13} tone="error">
            {showAmount(zcjg)}
          </Text>
          {t('元/年')}
        </>,
        renewal,
        renewal, // a transfer adds a year
      ]}
    />
  );
}

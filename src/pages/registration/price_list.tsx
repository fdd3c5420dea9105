import { getRegistrationStart, registrationNews, type SuffixPrice } from '#/api/registration';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { PagedList } from '#/state';
import { Icon, PriceRow, Text } from '#/ui';
import { domainRegisterIconCu } from '#/ui/pictures';

/** Loads the prices of all suffixes. `extra` contains news about recent registrations. */
export const priceList = () =>
  new PagedList({
    load: async (_, __: void, options) => {
      const { ymjg: rows, last_reg } = await getRegistrationStart.with(options)();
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
  const renewal = amountText(xfjg) + t('元/年');
  return (
    <PriceRow
      grey={list.rows.indexOf(row) % 2 === 0}
      cells={[
        <>
          .{hz} {cx !== 0 && <Icon of={domainRegisterIconCu} size={18} />}
        </>,
        <>
          <Text size={13} tone="error">
            {amountText(zcjg)}
          </Text>
          {t('元/年')}
        </>,
        renewal,
        renewal, // a transfer costs as much as a renewal, because it adds a year
      ]}
    />
  );
}

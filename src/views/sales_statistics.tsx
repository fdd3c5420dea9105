import type { SalesQuery } from '#/api/selling/sales';
import { formatDate, nowInChina } from '#/base/dates';
import { monthStart } from '#/base/day_choices';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import type { PagedList } from '#/state';
import {
  Amount,
  askDate,
  Button,
  Card,
  Column,
  Icon,
  List,
  Page,
  RecordCard,
  Row,
  Statistics,
  Switch,
  Text,
} from '#/ui';
import { iconDropDown } from '#/ui/pictures';

/** The sales of one day, or the total of several days. */
interface Sales {
  readonly day: string;
  readonly count: string;
  readonly turnover: string;
  readonly cost: string;
  readonly fees: string;
  readonly profit: string;
}

/** The query for the days from the start of this month until today. */
export const soldThisMonth = (): SalesQuery => ({
  sj1: monthStart(),
  sj2: formatDate(nowInChina()),
  onlySoldDays: true,
});

interface SalesStatisticsProps<Day> {
  readonly title: string;
  readonly of: PagedList<Day, SalesQuery, { readonly all: Day | null }>;
  readonly salesOf: (day: Day) => Sales;
  readonly onTap: (day: Day) => unknown;
}

/** A page with the user's sales, day by day. */
export function SalesStatistics<Day>({ title, of: days, salesOf, onTap }: SalesStatisticsProps<Day>) {
  const choose = async (side: 'sj1' | 'sj2') => {
    const date = await askDate({ min: new Date(2000, 0, 1), max: new Date(2099, 10, 30) });
    if (date) await days.refine({ [side]: formatDate(date) });
  };
  const day = (side: 'sj1' | 'sj2') => (
    <Button variant="bare" onTap={() => choose(side)}>
      <Row gap={4}>
        <Text font="figures" bold>
          {days.query[side]}
        </Text>
        <Icon of={iconDropDown} size={12} color="var(--hint)" />
      </Row>
    </Button>
  );
  const { all } = days.extra ?? {};
  return (
    <Page title={title}>
      <Row justify="space-between" padding={[12, 36]}>
        {day('sj1')}
        <Text size={13} tone="subtitle">
          {t('到')}
        </Text>
        {day('sj2')}
      </Row>
      <List
        of={days}
        header={all && <Total of={days} sales={salesOf(all)} />}
        row={(each) => <SoldDay sales={salesOf(each)} onTap={() => onTap(each)} />}
      />
    </Page>
  );
}

const yuan = (value: string, size = 13) => <Amount value={value} tone="title" size={size} />;
const pieces = (count: string) => count + t('个');

interface TotalProps<Day> extends Pick<SalesStatisticsProps<Day>, 'of'> {
  readonly sales: Sales;
}

function Total<Day>({ of: days, sales }: TotalProps<Day>) {
  const { onlySoldDays } = days.query;
  const label = t('仅查看有售出的日期');
  return (
    <Card>
      <Column gap={10}>
        <Row justify="space-between">
          <Text bold>{t('全部时间段盈利(元)')}</Text>
          <Row gap={6}>
            <Text size={12} tone="subtitle">
              {label}
            </Text>
            <Switch
              checked={onlySoldDays}
              onTap={() => days.refine({ onlySoldDays: !onlySoldDays })}
              label={label}
            />
          </Row>
        </Row>
        <Text size={24} tone="error" font="figures" bold>
          {amountText(sales.profit)}
        </Text>
        <Statistics
          of={[
            { name: t('出售域名数量'), value: pieces(sales.count) },
            { name: t('合计成交额'), value: yuan(sales.turnover, 20) },
            { name: t('合计成本'), value: yuan(sales.cost, 20) },
            { name: t('合计手续费'), value: yuan(sales.fees, 20) },
          ]}
        />
        <Text size={12} tone="subtitle">
          * {t('未填成本的按0元计算')}
        </Text>
      </Column>
    </Card>
  );
}

const SoldDay = ({ sales, onTap }: { readonly sales: Sales; readonly onTap: () => unknown }) => (
  <RecordCard
    title={sales.day}
    state={
      <Row gap={2}>
        <Text size={12} tone="subtitle">
          {t('盈利：')}
        </Text>
        <Amount value={sales.profit} />
      </Row>
    }
    onTap={onTap}
    facts={[
      { name: t('成交'), value: pieces(sales.count) },
      { name: t('成交额'), value: yuan(sales.turnover) },
      { name: t('成本'), value: yuan(sales.cost) },
      { name: t('手续费'), value: yuan(sales.fees) },
    ]}
  />
);

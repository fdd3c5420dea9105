/*
 * Shows fixed-price sales day by day between two dates, with a card of totals above the days. The
 * list's query holds the whole choice of the user: both dates and the switch that hides days
 * without sales. The controls display what the query contains and change it through `refine`, so
 * they need no state of their own. The totals arrive with the list, in `extra`, and need no
 * separate request.
 */
import { type DomainStatisticsData, getDomainSellStatistics } from '#/api/selling/sales';
import { toDateString } from '#/base/dates';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import {
  Amount,
  askDate,
  Button,
  Card,
  Column,
  Figures,
  List,
  Page,
  Picture,
  RecordCard,
  Row,
  Switch,
  Text,
} from '#/ui';
import { iconDropDown } from '#/ui/pictures';
import { dpMySaleSearch } from '../selling/routes';

export class DomainSellStatisticsLogic extends PageLogic {
  readonly days = new PagedList({
    load: getDomainSellStatistics,
    // Starts with the current month up to today. The pattern has a fixed 01 as its day, so on 15
    // March 2026 `sj1` is "2026-03-01". Both dates are computed once, when the logic is created,
    // and don't move on if the page stays open past midnight.
    key: ({ mj_sj }) => mj_sj,
    query: { sj1: toDateString(new Date(), 'yyyy-MM-01'), sj2: toDateString(new Date()), onlySoldDays: true },
  });

  /**
   * `side` is the name of the query field that gets the new date; the other date stays as it is.
   * If no date is chosen, the query doesn't change.
   */
  async choose(side: 'sj1' | 'sj2'): Promise<void> {
    // `Date` counts months from 0, so the limits are 1 January 2000 and 30 November 2099.
    const date = await askDate({ min: new Date(2000, 0, 1), max: new Date(2099, 10, 30) });
    if (date) await this.days.refine({ [side]: toDateString(date) });
  }
}

/** What was sold at fixed prices, day by day. */
export default page(DomainSellStatisticsLogic, function DomainSellStatisticsPage({ logic }) {
  const { days } = logic;
  const day = (side: 'sj1' | 'sj2') => (
    <Button look="bare" onTap={() => logic.choose(side)}>
      <Row gap={4}>
        <Text face="figures" bold>
          {days.query[side]}
        </Text>
        <Picture of={iconDropDown} size={12} color="var(--hint)" />
      </Row>
    </Button>
  );
  return (
    <Page title={t('域名出售统计')}>
      <Row at="both ends" pad={[12, 36]}>
        {day('sj1')}
        <Text size={13} tone="subtitle">
          {t('到')}
        </Text>
        {day('sj2')}
      </Row>
      <List
        cards
        of={days}
        head={<DomainSellStatisticsHeader logic={logic} />}
        row={(sold) => <DomainSellStatisticsItem day={sold} />}
      />
    </Page>
  );
});

const yuan = (value: string, size = 13) => <Amount value={value} tone="title" size={size} />;
/**
 * The count is a text, so `+` appends the unit: "3" becomes "3个".
 */
const count = (value: string) => value + t('个');

function DomainSellStatisticsHeader({ logic: { days } }: { readonly logic: DomainSellStatisticsLogic }) {
  const { all } = days.extra ?? {};
  // Without totals, as before the first answer, the whole card is left out, including the switch.
  if (!all) return null;
  // Read from the query and not copied into a state: a tap sends the opposite value to `refine`,
  // and the switch then follows the query.
  const { onlySoldDays } = days.query;
  const label = t('仅查看有售出的日期');
  return (
    <Card>
      <Column gap={10}>
        <Row at="both ends">
          <Text bold>{t('全部时间段盈利(元)')}</Text>
          <Row gap={6}>
            <Text size={12} tone="subtitle">
              {label}
            </Text>
            <Switch
              on={onlySoldDays}
              onTap={() => days.refine({ onlySoldDays: !onlySoldDays })}
              label={label}
            />
          </Row>
        </Row>
        <Text size={24} tone="error" face="figures" bold>
          {all.sy}
        </Text>
        <Figures
          of={[
            { name: t('出售域名数量'), value: count(all.sl) },
            { name: t('合计成交额'), value: yuan(all.wtqian, 20) },
            { name: t('合计成本'), value: yuan(all.zu, 20) },
            { name: t('合计手续费'), value: yuan(all.mj_sxf, 20) },
          ]}
        />
        <Text size={12} tone="subtitle">
          * {t('未填成本的按0元计算')}
        </Text>
      </Column>
    </Card>
  );
}

/**
 * `mj_sj` is the title and also the date for the search that a tap opens, so it is passed on just
 * as the server sent it.
 */
const DomainSellStatisticsItem = ({ day }: { readonly day: DomainStatisticsData }) => (
  <RecordCard
    title={day.mj_sj}
    state={
      <Row gap={2}>
        <Text size={12} tone="subtitle">
          {t('盈利：')}
        </Text>
        <Amount value={day.sy} />
      </Row>
    }
    onTap={() => open(dpMySaleSearch, { data: 2, date: day.mj_sj })}
    facts={[
      { name: t('成交'), value: count(day.sl) },
      { name: t('成交额'), value: yuan(day.wtqian) },
      { name: t('成本'), value: yuan(day.zu) },
      { name: t('手续费'), value: yuan(day.mj_sxf) },
    ]}
  />
);

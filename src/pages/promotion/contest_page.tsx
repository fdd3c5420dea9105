/*
 * Shows a trader's contest figures: a summary card on top and below it a paged list with one card
 * for each month. Both parts belong to one logic object, and loading page 1 of the list also
 * refreshes the summary, so the two stay in step. Taps on the amounts for spending and sales lead
 * to the detail page. The explanations behind the question marks are chosen from the values of the
 * loaded summary.
 */
import { type ContestMonth, getContestMonths, getContestStanding } from '#/api/promotion/contest';
import { t, tServer } from '#/base/i18n';
import { amountText, parseDecimal } from '#/base/money';
import { open, page, PageLogic } from '#/navigation';
import { PagedList, Resource } from '#/state';
import {
  Amount,
  Button,
  Card,
  Icon,
  Link,
  List,
  ListFilter,
  ListHeader,
  Page,
  RecordCard,
  Row,
  Statistics,
  Text,
  toast,
} from '#/ui';
import { iconQuestion } from '#/ui/pictures';
import { contestDetail, contestRules } from './routes';

interface Query {
  readonly order: 'desc' | 'asc';
}

/** The highest possible score. */
const BEST = 10;

export class ContestLogic extends PageLogic {
  readonly summary = new Resource({ load: getContestStanding });
  readonly records = new PagedList<ContestMonth, Query>({
    load: (paging, { order }, options) => {
      // When the list reloads, the summary above it reloads too.
      if (paging.page === 1) void this.summary.refresh();
      // The order goes to the server with the request. Sorting the rows here instead would only
      // order the pages that are already loaded.
      return getContestMonths.with(options)(paging, { field: 'riqi', order });
    },
    // The month is part of the key, so two rows with the same `id` but a different `riqi` stay
    // separate rows.
    key: ({ id, riqi }) => id + riqi,
    itemName: '参与记录',
    query: { order: 'desc' },
  });

  /** Shows the purchases or sales that count for the contest in `month`. By default, uses the month of the summary. */
  showDetail(type: 'expense' | 'sale', month = ''): Promise<unknown> {
    // An empty `month` falls back to the month of the summary, and without a loaded summary `riqi`
    // is left undefined. The `||` matters here: with `??`, the default '' would be passed on as if
    // it were a month.
    return this.open(contestDetail, {
      type,
      riqi: month || this.summary.value?.riqi || undefined,
    });
  }

  tellOfScore(): void {
    // The score is parsed before the comparison, because the text "10" is not === to the number
    // 10.
    const isBest = parseDecimal(this.summary.value?.pingfen ?? '') === BEST;
    toast(
      isBest
        ? t('恭喜，上月评分已达满分，继续保持！')
        : t('想要获得更高评分？您可以继续提升指定类型抢注消费，加油！'),
    );
  }

  tellOfReward(): void {
    const { istc, tcsm = '' } = this.summary.value ?? {};
    // The server's text appears only if `istc` is '1' and the text isn't empty. With `istc` '0',
    // the fixed sentence is shown even if `tcsm` has a text.
    toast((istc === '1' && tServer(tcsm)) || t('您当前指定删除类型消费<5W，不满足奖励条件'));
  }
}

/** Shows the user's results in the contest for traders, for the current month and earlier ones. */
export default page(ContestLogic, function ContestPage({ logic }) {
  const { records } = logic;
  return (
    <Page title={t('至尊活动')} action={{ text: t('活动介绍'), onTap: () => open(contestRules) }}>
      <List
        of={records}
        header={<Summary logic={logic} />}
        sticky={
          <ListHeader of={records}>
            <ListFilter of={records} field="order" choices={{ 时间倒序: 'desc', 时间正序: 'asc' }} />
          </ListHeader>
        }
        row={(record) => <MonthCard logic={logic} record={record} />}
      />
    </Page>
  );
});

interface LogicProps {
  readonly logic: ContestLogic;
}

function Summary({ logic }: LogicProps) {
  // Until the summary has loaded, these are undefined and go to `amountText` as they are, so the
  // card with its four entries is there from the start.
  const { xfqian, xsqian, tcqian, pingfen } = logic.summary.value ?? {};
  const linked = (value: string | undefined, type: 'expense' | 'sale') => (
    <Link tone="primary" onTap={() => logic.showDetail(type)}>
      {amountText(value)}
    </Link>
  );
  return (
    <Card>
      <Statistics
        of={[
          { name: t('活动消费额(元)'), value: linked(xfqian, 'expense') },
          { name: t('销售额(元)'), value: linked(xsqian, 'sale') },
          {
            name: <Explained name={t('奖励金额(元)')} onTap={() => logic.tellOfReward()} />,
            value: amountText(tcqian),
          },
          {
            name: <Explained name={t('上月至尊评分')} onTap={() => logic.tellOfScore()} />,
            value: amountText(pingfen),
          },
        ]}
      />
    </Card>
  );
}

const Explained = ({ name, onTap }: { readonly name: string; readonly onTap: () => void }) => (
  <Button variant="bare" onTap={onTap}>
    <Row gap={4} justify="center">
      <Text size={12} tone="subtitle">
        {name}
      </Text>
      <Icon of={iconQuestion} size={14} />
    </Row>
  </Button>
);

function MonthCard({ logic, record }: LogicProps & { readonly record: ContestMonth }) {
  const { riqi, riqi_txt, xfqian, xsqian, tcqian, pf } = record;
  // Passes the card's own `riqi`. Without it, `showDetail` would open the month of the summary,
  // whichever card was tapped.
  const linked = (value: string, type: 'expense' | 'sale') => (
    <Link underlined onTap={() => logic.showDetail(type, riqi)}>
      ¥{amountText(value)}
    </Link>
  );
  return (
    <RecordCard
      title={tServer(riqi_txt) || '--'}
      state={{ text: `${t('至尊评分：')}${pf || '--'}`, tone: 'warning' }}
      facts={[
        { name: t('消费额'), value: linked(xfqian, 'expense') },
        { name: t('销售额'), value: linked(xsqian, 'sale') },
        { name: t('奖励金额'), value: <Amount value={tcqian} size={13} tone="title" />, wide: true },
      ]}
    />
  );
}

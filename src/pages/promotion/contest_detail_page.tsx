/*
 * Lists the purchases or the sales that count for a contest. The arguments fix the kind and the
 * month while the page is open, whereas the account ids and the days belong to the query, which
 * the search box and the date dialog change. A load joins both into one request.
 */
import { type ContestTrade, getContestTrades } from '#/api/promotion/contest';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { Amount, List, ListDateRange, ListHeader, ListSearch, Page, RecordCard } from '#/ui';

/** The trades that count for the contest: the user's purchases or sales. */
const TRADES = {
  expense: {
    lx: '消费',
    title: '消费明细',
    domain: '消费域名',
    kind: '消费类型',
    time: '消费时间',
  },
  sale: {
    lx: '销售',
    title: '销售明细',
    domain: '销售域名',
    kind: '销售类型',
    time: '销售时间',
  },
} as const;

interface Args {
  readonly type: keyof typeof TRADES;
  /** A month, such as "2026-03". */
  readonly riqi?: string;
  /** A range of days, such as "2026-03-01_2026-03-15". */
  readonly sjfw?: string;
}

interface Query {
  /** The account ids to search for, one per line. If empty, all accounts are shown. */
  readonly uid: string;
  /**
   * Empty, like `to`, if the page was opened without a range.
   */
  readonly from: string;
  readonly to: string;
}

export class ContestDetailLogic extends PageLogic<Args> {
  readonly type = TRADES[this.args.type];
  readonly entries = new PagedList<ContestTrade, Query>({
    // An empty `from` sends an empty range instead of a lone "_". Commas between ids become line
    // breaks, so "12,34" is sent as two lines.
    load: (paging, { uid, from, to }, options) =>
      getContestTrades.with(options)(paging, {
        lx: this.type.lx,
        riqi: this.args.riqi ?? '',
        sjfw: from && `${from}_${to}`,
        uid: uid.replaceAll(',', '\n').trim(),
      }),
    // One account can have several trades, so its id alone can't tell the rows apart.
    key: ({ uid, ym, jlsj, fs, qian }) => [uid, ym, jlsj, fs, qian].join(),
    query: { uid: '', ...daysOf(this.args.sjfw) },
  });
}

/**
 * "2026-03-01_2026-03-15" gives both days. A missing range falls back to an empty text, which
 * makes both fields empty.
 */
function daysOf(range = ''): Pick<Query, 'from' | 'to'> {
  const [from = '', to = ''] = range.split('_');
  return { from, to };
}

/** Returns the first and the last day of a month such as "2026-03". The date dialog suggests these days. */
function buildMonthRangeFromText(month = ''): { readonly start?: Date; readonly end?: Date } {
  // A text that doesn't match yields an empty array, so `year` is undefined and no days are
  // suggested. The pattern is open at the end, so "2026-03-15" counts as March too.
  const [, year, number] = /^(\d+)-(\d+)/.exec(month) ?? [];
  if (!year) return {};
  // `Date` counts months from 0. For "2026-03", the start is month 2, day 1, which is 1 March. The
  // end is month 3, day 0, the day before 1 April, which is 31 March. This finds the right last
  // day for months of any length.
  return {
    start: new Date(Number(year), Number(number) - 1, 1),
    end: new Date(Number(year), Number(number), 0),
  };
}

export default page(ContestDetailLogic, function ContestDetailPage({ logic }) {
  const { entries, args, type } = logic;
  // The row for `sclx` appears only for purchases. Missing values show as "--".
  return (
    <Page
      title={
        <ListSearch
          of={entries}
          field="uid"
          placeholder={t('输入UID查询')}
          question={{ title: t('UID搜索'), placeholder: t('请输入UID，多个用换行分割') }}
        />
      }
    >
      <ListHeader title={t(type.title)} of={entries}>
        <ListDateRange of={entries} fields={['from', 'to']} first={buildMonthRangeFromText(args.riqi)} />
      </ListHeader>
      <List
        of={entries}
        row={({ uid, iszhu, ym, fs, sclx, qian, jlsj }) => (
          <RecordCard
            title={`UID: ${uid || '--'}${iszhu === '1' ? t('(主)') : ''}`}
            state={<Amount value={qian} />}
            facts={[
              { name: t(type.domain), value: ym || '--', wide: true },
              { name: t(type.kind), value: tServer(fs) || '--', wide: true },
              args.type === 'expense' && { name: t('删除类型'), value: tServer(sclx) || '--', wide: true },
              { name: t(type.time), value: jlsj || '--', wide: true },
            ]}
          />
        )}
      />
    </Page>
  );
});

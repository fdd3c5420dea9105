/*
 * Loads the sales by release auction as a paged list, starting with the query for this month, and
 * maps the server's field names to those of the shared statistics view. A tap opens the list of
 * ended releases.
 */
import { getReleaseStatistics } from '#/api/auction_releases/releases';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { SalesStatistics, soldThisMonth } from '#/views/sales_statistics';
import { releases } from './routes';

export class ReleaseStatisticsLogic extends PageLogic {
  readonly days = new PagedList({
    load: getReleaseStatistics,
    // Rows are identified by their day, so a day must not occur twice in the list.
    key: ({ jssj }) => jssj,
    query: soldThisMonth(),
  });
}

/** Shows the user's sales by release auction, day by day. */
export default page(ReleaseStatisticsLogic, function ReleaseStatisticsPage({ logic }) {
  return (
    <SalesStatistics
      title={t('拍卖域名统计')}
      of={logic.days}
      salesOf={({ jssj: day, sl: count, qian: turnover, yhcb: cost, sxf: fees, sy: profit }) => ({
        day,
        count,
        turnover,
        cost,
        fees,
        profit,
      })}
      onTap={() => open(releases, { type: 'ended', params: { sfzt: '1' } })}
    />
  );
});

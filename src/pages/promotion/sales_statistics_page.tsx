/*
 * Shows the user's sales as one row for each day and opens the listings of a day when it is
 * tapped.
 */
import { getSales } from '#/api/selling/sales';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { SalesStatistics, soldThisMonth } from '#/views/sales_statistics';
import { myListingsSearch } from '../selling/routes';

export class SalesStatisticsLogic extends PageLogic {
  readonly days = new PagedList({
    load: getSales,
    // A row stands for a whole day, so its date identifies it.
    key: ({ mj_sj }) => mj_sj,
    query: soldThisMonth(),
  });
}

/** Shows the user's fixed-price sales for each day. */
export default page(SalesStatisticsLogic, function SalesStatisticsPage({ logic }) {
  // `salesOf` translates the server's field names into the names that the shared view uses, so the
  // view doesn't depend on this API.
  return (
    <SalesStatistics
      title={t('域名出售统计')}
      of={logic.days}
      salesOf={({ mj_sj: day, sl: count, wtqian: turnover, zu: cost, mj_sxf: fees, sy: profit }) => ({
        day,
        count,
        turnover,
        cost,
        fees,
        profit,
      })}
      onTap={({ mj_sj }) => open(myListingsSearch, { data: 2, date: mj_sj })}
    />
  );
});

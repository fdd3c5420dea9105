import { getDomainPmStatistics } from '#/api/auction_releases/releases';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { SalesStatistics, soldThisMonth } from '#/views/sales_statistics';
import { inProcessDomain } from './routes';

export class AuctionReleaseStatisticsLogic extends PageLogic {
  readonly days = new PagedList({
    load: getDomainPmStatistics,
    key: ({ jssj }) => jssj,
    query: soldThisMonth(),
  });
}

/** What was sold by release auctions. */
export default page(AuctionReleaseStatisticsLogic, function AuctionReleaseStatisticsPage({ logic }) {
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
      onTap={() => open(inProcessDomain, { type: 'ended', params: { sfzt: '1' } })}
    />
  );
});

import { getAuctions } from '#/api/auctions/auctions';
import { ENDED_TAB } from '#/base/bids';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { marketCounts, MarketMain } from '#/views/market_main';
import { myBids } from '../bids/routes';
import { AuctionRow } from './auction_row';
import { allAuctions } from './routes';

class AuctionMarketLogic extends PageLogic {
  readonly auctions = new PagedList({
    load: getAuctions,
    query: {} as JsonObject,
    key: ({ id }) => id,
    pageSize: 15,
  });
  readonly mine = marketCounts('bid');
}

export default page(AuctionMarketLogic, function AuctionMarketPage({ logic }) {
  return (
    <MarketMain
      title={t('竞价列表')}
      list={logic.auctions}
      row={(auction) => <AuctionRow auction={auction} expanded />}
      mine={logic.mine}
      counters={(counts) => [
        { text: t('我竞价的'), count: counts?.jj, onTap: () => open(myBids, 0) },
        { text: t('竞价结束'), count: counts?.jjjs, onTap: () => open(myBids, ENDED_TAB) },
      ]}
      filter="bid"
      queries="bidding"
      counts="bid"
      trace="filter_auction"
      openList={(search) => (search ? open(allAuctions, search) : open(allAuctions))}
    />
  );
});

import { getListings } from '#/api/market/listings';
import { commonSearchHint } from '#/base/brand_texts';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { open, page, PageLogic } from '#/navigation';
import { syncListings } from '#/services/listing_sync';
import { PagedList } from '#/state';
import { ListingRow } from '#/views/listing_row';
import { marketCounts, MarketMain } from '#/views/market_main';
import { myListings } from '../selling/routes';
import { allListings } from './routes';

/** The index of the tab with the sold listings. */
const SOLD = 2;

export class FixedPriceMarketLogic extends PageLogic {
  readonly listings = new PagedList({
    load: getListings,
    key: ({ id }) => String(id),
    query: {} as JsonObject,
    pageSize: 15,
  });
  readonly mine = marketCounts('price');

  override onOpen(): void {
    syncListings(this.listings, this.closeSignal);
  }
}

/** The start page of the fixed-price market. */
export default page(FixedPriceMarketLogic, function FixedPriceMarketPage({ logic }) {
  return (
    <MarketMain
      title={t('一口价列表')}
      hint={commonSearchHint()}
      list={logic.listings}
      row={(item) => <ListingRow item={item} expanded canOpenShop showBuy />}
      mine={logic.mine}
      counters={(counts) => [
        { text: t('正在出售'), count: counts?.csz, onTap: () => open(myListings, { data: 0 }) },
        { text: t('已经出售'), count: counts?.csok, onTap: () => open(myListings, { data: SOLD }) },
      ]}
      filter="onePrice"
      queries="price"
      counts="price"
      trace="filter_ykj"
      openList={(data) => open(allListings, { data })}
    />
  );
});

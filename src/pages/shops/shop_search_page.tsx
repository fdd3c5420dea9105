/*
 * Collects search words or a filter for one shop and opens the market's list with them. Typed
 * words, the history, saved and proposed queries, and the advanced filter all end in `doFilter`,
 * which adds the shop to the conditions. The page shows no results itself. It needs `tao` from its
 * arguments and closes at once without it.
 */
import { commonSearchHint } from '#/base/brand_texts';
import { fromWords, type MarketListParams } from '#/base/filter/filter_params';
import { filterTypeNumber } from '#/base/filter/filter_type';
import { t } from '#/base/i18n';
import { type JsonObject, text } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { Page, saveSearchHistory, SearchBox, searchDomains, SearchHistory, toast } from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { ProposedQueries, SavedQueries } from '#/views/saved_queries';
import { allListings } from '../market/routes';
import { advancedFilter } from '../search/routes';

/** Searches for domains of one shop. The results open in the list of the market. */
export class ShopSearchLogic extends PageLogic<JsonObject | null | undefined> {
  /** Identifies the shop. The shop's page has already URL-encoded it. */
  private readonly tao = text(this.args?.tao);

  /**
   * An empty `tao` would leave the search without a shop to restrict it to, so the page doesn't
   * stay open.
   */
  override onOpen(): void {
    if (this.tao) return;
    toast(t('没有找到指定的店铺'));
    this.close();
  }

  /**
   * `tao` is written after the spread of `map`. A saved query that carries another `tao` is
   * therefore still applied to this shop. `isFilter` is handed on unchanged.
   */
  doFilter({ returnParams: { map, list }, isFilter }: MarketListParams): Promise<unknown> {
    return this.open(allListings, {
      type: String(filterTypeNumber('onePriceShop')),
      data: { returnParams: { map: { ...map, tao: this.tao }, list }, isFilter },
    });
  }

  doSearch(words: string): Promise<unknown> {
    // The words are saved before the results open, so the history has them even if the user never
    // comes back to this page.
    saveSearchHistory('shop', words);
    return this.doFilter(fromWords(words));
  }

  async search(): Promise<void> {
    const words = await this.whileOpen(searchDomains)();
    // `undefined` means that the search was left without words to search for. An empty string is a
    // valid result and does start a search.
    if (words !== undefined) await this.doSearch(words);
  }

  async filter(): Promise<void> {
    trackEvent('filter_ykj', { label: 'times' });
    // The arguments of this page, including the order from the shop's page, are the starting
    // values of the filter. If it closes without a result, nothing opens.
    const returnParams = await this.open(advancedFilter, {
      type: 'onePriceShop',
      filterParams: this.args ?? {},
    });
    if (returnParams) await this.doFilter({ returnParams, isFilter: true });
  }
}

export default page(ShopSearchLogic, function ShopSearchPage({ logic }) {
  return (
    <Page
      title={<SearchBox text="" placeholder={commonSearchHint()} onTap={() => logic.search()} />}
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.filter() }}
    >
      <SearchHistory of="shop" onTap={(words) => logic.doSearch(words)} />
      <SavedQueries of="onePrice" onTap={(search) => logic.doFilter(search)} />
      <ProposedQueries
        of="shop"
        onTap={(search) => {
          // A proposed query may consist of conditions without keywords. Then there is nothing to
          // put into the history, but the query still runs.
          const words = text(search.returnParams.map.gjz_cha);
          if (words) saveSearchHistory('shop', words);
          // Not awaited, because the callback has to return its `true` immediately and not a
          // promise.
          void logic.doFilter(search);
          return true;
        }}
      />
    </Page>
  );
});

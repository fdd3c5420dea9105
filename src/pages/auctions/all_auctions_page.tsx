import { type Auction, getAuctions } from '#/api/auctions/auctions';
import type { MarketListParams } from '#/base/filter/filter_params';
import { t } from '#/base/i18n';
import { auctionsEntered, ownBidChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, loadAllPages, PagedList } from '#/state';
import { copyToClipboard, showActionSheet, toast } from '#/ui';
import { DomainListFilter } from '#/views/domain_list_filter';
import { MarketList } from '#/views/market_list';
import { batchLateBid } from '../bids/routes';
import { batchExport } from '../portfolio/routes';
import { AuctionRow } from './auction_row';

type Chosen = readonly Auction[];

export class AllAuctionsLogic extends PageLogic<MarketListParams | undefined> {
  readonly filter = new DomainListFilter(this, {
    type: 'bid',
    start: this.args,
    search: (map) => this.auctions.search(map),
  });
  readonly auctions = new PagedList({
    load: getAuctions,
    key: ({ id }) => id,
    query: this.filter.map,
    pageSize: 50,
    reloadOn: [auctionsEntered],
  });

  /**
   * Reloads an auction when the user has bid in it or changed its settings. The first bid also pays the fee, so the app
   * must not ask for the fee again.
   */
  override onOpen(): void {
    ownBidChanged.subscribe(
      (id) => void this.auctions.reloadRow(id, (row) => this.find(row)),
      this.closeSignal,
    );
  }

  private async find({ id, ym }: Auction): Promise<Auction | undefined> {
    const rows = await loadAllPages(getAuctions, { gjz_cha: ym }, this.closeSignal);
    return rows.find((row) => row.id === id);
  }

  @action async chooseOperation(chosen: Chosen): Promise<void> {
    const operation = await this.whileOpen(showActionSheet)(OPERATIONS);
    await operation?.(chosen);
  }
}

/** The batch actions. The keys are the texts in the menu. */
const OPERATIONS: Readonly<Record<string, (chosen: Chosen) => unknown>> = {
  批量导出域名: (chosen) =>
    open(
      batchExport,
      chosen.map(({ ym }) => ym),
    ),
  批量复制域名: (chosen) => copyToClipboard(chosen.map(({ ym }) => ym).join('\n')),
  批量闯入竞价: enter,
};

/** Opens the page that sells the right to bid. Leaves out the auctions in which the user can already bid. */
function enter(chosen: Chosen): unknown {
  const closed = chosen.filter(({ yd }) => yd === 0);
  if (closed.length === 0) return toast(t('所选域名无需闯入竞价'));
  return open(batchLateBid, {
    list: closed.map(({ id, ym, cr_qian2: cr_qian }) => ({ id, ym, cr_qian })),
    unuse_count: chosen.length - closed.length,
  });
}

export default page(AllAuctionsLogic, function AllAuctionsPage({ logic }) {
  const { auctions, filter } = logic;
  return (
    <MarketList
      title={t('域名竞价')}
      of={auctions}
      filter={filter}
      queries="bidding"
      expanded
      row={(auction, expanded) => <AuctionRow auction={auction} of={auctions} expanded={expanded} />}
      batch={{ text: t('批量操作'), onTap: (selected) => logic.chooseOperation(selected) }}
    />
  );
});

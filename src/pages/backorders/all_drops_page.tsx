/*
 * Shows the domains from `getDrops` as a paged list with a filter, actions for the selected rows,
 * and a button that tells how many domains the user has collected. The filter's map is the query
 * of the list, and the filter starts searches in that list. The batch actions get domain names,
 * not rows. The count is loaded from the server and corrected by the changes that `followStars`
 * reports.
 */
import { type Drop, getDrops } from '#/api/backorders/domains';
import { getCollectedDrops } from '#/api/portfolio/collection';
import type { MarketListParams } from '#/base/filter/filter_params';
import { t } from '#/base/i18n';
import { backordersChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { openAfterSignIn, user } from '#/services/user';
import { action, PagedList, Resource } from '#/state';
import { Button, copyToClipboard, Icon, Row, showActionSheet, useAutoLoad } from '#/ui';
import { iconDomainCart } from '#/ui/pictures';
import { DomainListFilter } from '#/views/domain_list_filter';
import { MarketList } from '#/views/market_list';
import { batchExport } from '../portfolio/routes';
import { collect, followStars } from './collecting';
import { DropRow } from './drop_row';
import { backorderDomains, collectedDrops } from './routes';

export class AllDropsLogic extends PageLogic<MarketListParams | undefined> {
  /**
   * Must come before `drops`, because fields are set in order and `drops` reads `filter.map`. The
   * arrow function reads `this.drops` only when a search runs, so the filter can refer to the
   * later field.
   */
  readonly filter = new DomainListFilter(this, {
    type: 'rush',
    start: this.args,
    search: (map) => this.drops.search(map),
  });
  readonly drops = new PagedList({
    load: getDrops,
    key: ({ ym }) => ym,
    query: this.filter.map,
    pageSize: 50,
    reloadOn: [backordersChanged],
  });
  /** How many domains are in the user's collection. 0 if the user isn't signed in. */
  readonly collected = new Resource({
    load: async (options) => (user.isSignedIn ? (await getCollectedDrops.with(options)()).rows.length : 0),
    reloadOnShow: true,
  });

  override onOpen(): void {
    followStars(this.drops, this.closeSignal, (change) => {
      // The count is undefined until it has loaded, and is taken as 0 then. The lower limit
      // matters in that state: a change of -1 would otherwise show -1.
      this.collected.value = Math.max(0, (this.collected.value ?? 0) + change);
    });
  }

  @action async openCollected(): Promise<void> {
    await this.whileOpen(openAfterSignIn)(collectedDrops);
  }

  @action async chooseOperation(selected: readonly Drop[]): Promise<void> {
    // The menu gets the whole `OPERATIONS` table, and the result is the function to run. If there
    // is no result, nothing happens.
    const operation = await this.whileOpen(showActionSheet)(OPERATIONS);
    await operation?.(selected.map(({ ym }) => ym));
  }
}

/** The batch actions. The keys are the texts in the menu. */
const OPERATIONS: Readonly<Record<string, (domains: readonly string[]) => unknown>> = {
  批量预订: (domains) => open(backorderDomains, domains),
  批量收藏: (domains) => collect(domains, true, t('操作成功')),
  取消收藏: (domains) => collect(domains, false, t('操作成功')),
  批量复制: (domains) => copyToClipboard(domains.join('\n')),
  批量导出: (domains) => open(batchExport, domains),
};

export default page(AllDropsLogic, function AllDropsPage({ logic }) {
  const { drops, filter, collected } = logic;
  useAutoLoad(collected);
  return (
    <MarketList
      title={t('域名抢注')}
      of={drops}
      filter={filter}
      queries="rush"
      expanded
      row={(drop, expanded) => <DropRow drop={drop} of={drops} selectable expanded={expanded} />}
      batch={{
        text: t('批量操作'),
        onTap: (selected) => logic.chooseOperation(selected),
        middle: (
          <Row justify="end" grow>
            <Button variant="bare" onTap={() => logic.openCollected()}>
              <Icon of={iconDomainCart} size={20} /> {t('预订清单')}({collected.value ?? 0})
            </Button>
          </Row>
        ),
      }}
    />
  );
});

import { type Drop, getDrops } from '#/api/backorders/domains';
import { getCollectedDrops } from '#/api/portfolio/collection';
import type { MarketListParams } from '#/base/filter_params';
import { t } from '#/base/texts';
import { backordersChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { openSignedIn, user } from '#/services/user';
import { action, Loaded, PagedList } from '#/state';
import { askOne, Button, copy, Picture, Row, useLoading } from '#/ui';
import { iconDomainCart } from '#/ui/pictures';
import { DomainListFilter } from '#/views/domain_list_filter';
import { MarketList } from '#/views/market_list';
import { batchExport } from '../portfolio/routes';
import { collect, followStars } from './collecting';
import { DropRow } from './drop_row';
import { backorderDomains, collectedDrops } from './routes';

export class AllDropsLogic extends PageLogic<MarketListParams | undefined> {
  readonly filter = new DomainListFilter(this, {
    type: 'rush',
    start: this.args,
    search: (map) => this.drops.search(map),
  });
  readonly drops = new PagedList({
    load: getDrops,
    key: ({ ym }) => ym,
    query: this.filter.map,
    size: 50,
    reloadOn: [backordersChanged],
  });
  /** How many domains the user has put by. */
  readonly collected = new Loaded({
    load: async (manner) => (user.isLogin ? (await getCollectedDrops.with(manner)()).rows.length : 0),
    freshFor: 0,
  });

  override opened(): void {
    followStars(this.drops, this.closed, (change) => {
      this.collected.value = Math.max(0, (this.collected.value ?? 0) + change);
    });
  }

  @action async openCollected(): Promise<void> {
    await this.own(openSignedIn)(collectedDrops);
  }

  @action async operate(chosen: readonly Drop[]): Promise<void> {
    const operate = await this.own(askOne)(OPERATES);
    await operate?.(chosen.map(({ ym }) => ym));
  }
}

/** What can be done with the chosen domains. */
const OPERATES: Readonly<Record<string, (domains: readonly string[]) => unknown>> = {
  批量预订: (domains) => open(backorderDomains, domains),
  批量收藏: (domains) => collect(domains, true, t('操作成功')),
  取消收藏: (domains) => collect(domains, false, t('操作成功')),
  批量复制: (domains) => copy(domains.join('\n')),
  批量导出: (domains) => open(batchExport, domains),
};

export default page(AllDropsLogic, function AllDropsPage({ logic }) {
  const { drops, filter, collected } = logic;
  useLoading(collected);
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
        onTap: (chosen) => logic.operate(chosen),
        middle: (
          <Row at="end" grow>
            <Button look="bare" onTap={() => logic.openCollected()}>
              <Picture of={iconDomainCart} size={20} /> {t('预订清单')}({collected.value ?? 0})
            </Button>
          </Row>
        ),
      }}
    />
  );
});

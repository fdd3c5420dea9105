import {
  type CollectedDrop,
  collectedNames,
  deletionDay,
  getCollectedDrops,
} from '#/api/portfolio/collection';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/texts';
import { dropsCollected } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, batch, PagedList } from '#/state';
import {
  Divider,
  ask,
  Button,
  DomainRow,
  List,
  needChosen,
  Page,
  Picture,
  plain,
  Row,
  Text,
  toast,
} from '#/ui';
import { iconStarFill } from '#/ui/pictures';
import { collect } from './collecting';
import { backorderDomains } from './routes';

type Rows = readonly CollectedDrop[];

export class CollectedDropsLogic extends PageLogic {
  /** Comes whole. */
  readonly domains = new PagedList({
    load: (_, __: void, manner) => getCollectedDrops.with(manner)(),
    key: ({ ym }) => ym,
    alike: ({ ym }) => toCompareKey(ym),
    size: Infinity,
    keepTicks: true,
    until: this.closed,
  });

  override opened(): void {
    dropsCollected.follow(({ domains, collected }) => {
      const names = new Set(domains.map(toCompareKey));
      if (!collected) this.domains.change((rows) => rows.filter(({ ym }) => !names.has(toCompareKey(ym))));
    }, this.closed);
  }

  /** Chooses those that are not chosen, in place of those that are. */
  turnChoice(): void {
    const { ticks, rows } = this.domains;
    const chosen = new Set(ticks.chosen);
    batch(() => {
      ticks.clear();
      ticks.add(rows.filter((row) => !chosen.has(row)));
    });
  }

  @action async remove(row: CollectedDrop): Promise<void> {
    const name = plain(toDisplayDomain(row.ym));
    if (await this.own(ask)(t('确定要取消收藏{name}吗？', { name }))) await this.removeAll([row]);
  }

  @action async removeChosen(): Promise<void> {
    const chosen = needChosen(this.domains);
    if (await this.own(ask)(t('是否取消收藏选中的域名？'))) await this.removeAll(chosen);
  }

  private async removeAll(rows: Rows): Promise<void> {
    const names = collectedNames(rows);
    if (names.length === 0) return toast(t('暂无数据'));
    await collect(names, false, t('取消收藏成功'));
  }

  @action async order(chosen: Rows): Promise<void> {
    await this.own(open)(backorderDomains, collectedNames(chosen));
    await this.domains.refresh();
  }
}

/** The domains that the user has put by, to be ordered together. */
export default page(CollectedDropsLogic, function CollectedDropsPage({ logic }) {
  const { domains } = logic;
  return (
    <Page title={t('预订清单')} action={{ text: t('取消收藏'), onTap: () => logic.removeChosen() }}>
      <List
        of={domains}
        row={(row) => (
          <DomainRow
            of={domains}
            row={row}
            domain={row.ym}
            end={
              <Row gap={4}>
                <Text tone="error" bold face="figures">
                  {deletionDay(row)}
                </Text>
                <Button look="bare" label={t('取消收藏')} onTap={() => logic.remove(row)}>
                  <Picture of={iconStarFill} size={20} color="var(--warning)" />
                </Button>
              </Row>
            }
          />
        )}
        batch={{
          text: t('去预订'),
          onTap: (chosen) => logic.order(chosen),
          middle: (
            <Row gap={12} grow>
              <Divider />
              <Button look="bare" onTap={() => logic.turnChoice()}>
                {t('反选')}
              </Button>
            </Row>
          ),
        }}
      />
    </Page>
  );
});

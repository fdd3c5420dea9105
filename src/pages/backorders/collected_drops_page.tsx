/*
 * Lists the domains that the user has collected, and lets the user order or remove several at
 * once. Removals go through `collect`, which publishes the changed names on `dropsCollected`. The
 * subscription from `onOpen` then takes the rows out, so a removal made on another page has the
 * same effect as one made here.
 */
import {
  type CollectedDrop,
  collectedNames,
  deletionDay,
  getCollectedDrops,
} from '#/api/portfolio/collection';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { dropsCollected } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, batch, PagedList } from '#/state';
import {
  Button,
  Divider,
  DomainRow,
  escapeHtml,
  Icon,
  List,
  Page,
  requireSelection,
  Row,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { iconStarFill } from '#/ui/pictures';
import { collect } from './collecting';
import { backorderDomains } from './routes';

type Rows = readonly CollectedDrop[];

export class CollectedDropsLogic extends PageLogic {
  /** The server sends the whole list in one page. */
  readonly domains = new PagedList({
    // The whole list comes at once, so the page position and the query are ignored and just the
    // request options are passed on.
    load: (_, __: void, options) => getCollectedDrops.with(options)(),
    key: ({ ym }) => ym,
    selectionKey: ({ ym }) => toCompareKey(ym),
    pageSize: Infinity,
    keepSelection: true,
  });

  override onOpen(): void {
    dropsCollected.subscribe(({ domains, collected }) => {
      const names = new Set(domains.map(toCompareKey));
      // Newly collected domains are not added here, because the message holds only names and a row
      // needs more, such as the deletion day.
      if (!collected) this.domains.change((rows) => rows.filter(({ ym }) => !names.has(toCompareKey(ym))));
    }, this.closeSignal);
  }

  /** Inverts the selection. */
  turnChoice(): void {
    const { selection, rows } = this.domains;
    // Copies the selection before it is cleared. With rows a, b and c and b selected, a and c are
    // selected afterwards. Rows are compared as objects, so the selection must hold the same
    // objects as `rows`.
    const chosen = new Set(selection.selected);
    // The batch keeps the empty selection between the two calls from being shown.
    batch(() => {
      selection.clear();
      selection.add(rows.filter((row) => !chosen.has(row)));
    });
  }

  @action async remove(row: CollectedDrop): Promise<void> {
    const name = escapeHtml(toDisplayDomain(row.ym));
    if (await this.whileOpen(showConfirm)(t('确定要取消收藏{name}吗？', { name })))
      await this.removeAll([row]);
  }

  @action async removeSelected(): Promise<void> {
    const selected = requireSelection(this.domains);
    if (await this.whileOpen(showConfirm)(t('是否取消收藏选中的域名？'))) await this.removeAll(selected);
  }

  /**
   * Doesn't touch the list itself. `collect` publishes the names whose requests succeeded, and the
   * subscription removes those rows, so a domain whose request failed stays in the list.
   */
  private async removeAll(rows: Rows): Promise<void> {
    const names = collectedNames(rows);
    if (names.length === 0) return toast(t('暂无数据'));
    await collect(names, false, t('取消收藏成功'));
  }

  @action async order(chosen: Rows): Promise<void> {
    // Waits until the order page has closed, and then refreshes, because the list may be out of
    // date by then.
    await this.open(backorderDomains, collectedNames(chosen));
    await this.domains.refresh();
  }
}

/** Lists the domains in the user's collection. The user can order several of them together. */
export default page(CollectedDropsLogic, function CollectedDropsPage({ logic }) {
  const { domains } = logic;
  return (
    <Page title={t('预订清单')} action={{ text: t('取消收藏'), onTap: () => logic.removeSelected() }}>
      <List
        kind="rows"
        of={domains}
        row={(row) => (
          <DomainRow
            of={domains}
            row={row}
            domain={row.ym}
            end={
              <Row gap={4}>
                <Text tone="error" bold font="figures">
                  {deletionDay(row)}
                </Text>
                <Button variant="bare" label={t('取消收藏')} onTap={() => logic.remove(row)}>
                  <Icon of={iconStarFill} size={20} color="var(--warning)" />
                </Button>
              </Row>
            }
          />
        )}
        batch={{
          text: t('去预订'),
          onTap: (selected) => logic.order(selected),
          middle: (
            <Row gap={12} grow>
              <Divider />
              <Button variant="bare" onTap={() => logic.turnChoice()}>
                {t('反选')}
              </Button>
            </Row>
          ),
        }}
      />
    </Page>
  );
});

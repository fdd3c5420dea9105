/*
 * Shows the domains that the user has collected, sorted by deletion date, and passes them on to
 * backordering or export. Removing one, several or all of them follows the same path: confirm,
 * call the server, publish the dropped names, and bring the list up to date. A single removal
 * takes the row out locally, while the other two load the list again. Single removal and clearing
 * exclude each other while one of them is running.
 */
import {
  clearCollectedDomains,
  type CollectedDomain,
  collectedNames,
  getCollectedDomains,
  uncollectDomains,
} from '#/api/portfolio/collection';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { dropsCollected } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, isBusy, PagedList, reloadIfUnknown } from '#/state';
import {
  escapeHtml,
  List,
  ListHeader,
  ListSortMenu,
  Page,
  RecordCard,
  showActionSheet,
  showConfirm,
  Tip,
  toast,
} from '#/ui';
import { backorderDomains } from '../backorders/routes';
import { batchExport } from './routes';

type Rows = readonly CollectedDomain[];

/** The ways to sort the list by the deletion date of the domains. */
const SORTS = [
  { label: '默认排序', title: '删除时间', ascending: undefined },
  { label: '从近到远', title: '从近到远', ascending: false },
  { label: '从远到近', title: '从远到近', ascending: true },
] as const;

export class CollectedDomainsLogic extends PageLogic {
  readonly domains = new PagedList({
    load: getCollectedDomains,
    // The name identifies a row, so `remove` can take a row out by `ym` alone.
    key: ({ ym }) => ym,
    query: { ascending: undefined as boolean | undefined },
  });

  /**
   * Serves both the batch menu and the button of a single card, which passes an array of one. The
   * backorder page is opened only with at least one name.
   */
  reserve(rows: Rows): unknown {
    const names = collectedNames(rows);
    return names.length > 0 ? this.open(backorderDomains, names) : toast(t('暂无数据'));
  }

  /**
   * The sheet resolves to the function of the tapped entry, which runs only after the sheet has
   * returned. If nothing was chosen, `operation` is undefined and nothing happens.
   */
  @action async chooseOperation(chosen: Rows): Promise<void> {
    const operation = await this.whileOpen(showActionSheet)({
      批量预订: () => this.reserve(chosen),
      批量删除: () => this.removeAll(chosen),
      批量导出: () => this.open(batchExport, collectedNames(chosen)),
    });
    await operation?.();
  }

  private async removeAll(rows: Rows): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('是否取消收藏选中的域名？')))) return;
    const domains = rows.map(({ ym }) => ym);
    // Without a reply, the server may or may not have removed the domains, so the list is loaded
    // again to show what is true.
    await reloadIfUnknown(this.whileOpen(uncollectDomains)(domains), () => this.domains.refresh());
    // Published only after the call has succeeded. If the call throws, neither this line nor the
    // refresh below runs.
    dropsCollected.publish({ domains, collected: false });
    await this.domains.refresh();
  }

  @action async remove({ ym }: CollectedDomain): Promise<void> {
    // A row whose name is empty or blank has nothing that could be sent to the server.
    if (!ym.trim()) return toast(t('暂无数据'));
    // Clearing would remove this domain too, so the two must not overlap. `clear` makes the
    // opposite check for 'remove'.
    if (isBusy(this, 'clear')) return;
    const question = t('确定要取消收藏{name}吗？', { name: escapeHtml(toDisplayDomain(ym)) });
    if (!(await this.whileOpen(showConfirm)(question))) return;
    await reloadIfUnknown(this.whileOpen(uncollectDomains)([ym]), () => this.domains.refresh());
    // Uses `ym` exactly as loaded, because that is the row's key. The topic below gets the trimmed
    // name, so the two values can differ if the server sends spaces.
    this.domains.remove(ym);
    toast(t('取消收藏成功'));
    dropsCollected.publish({ domains: [ym.trim()], collected: false });
  }

  @action async clear(): Promise<void> {
    if (isBusy(this, 'remove')) return;
    if (this.domains.total === 0) return toast(t('暂无数据'));
    if (!(await this.whileOpen(showConfirm)(t('确定要清空当前收藏列表吗？')))) return;
    // The names must be read before the refresh at the end, which replaces the rows they come
    // from.
    const domains = collectedNames(this.domains.rows);
    await reloadIfUnknown(clearCollectedDomains(), () => this.domains.refresh());
    toast(t('当前收藏的域名清空成功'));
    dropsCollected.publish({ domains, collected: false });
    await this.domains.refresh();
  }
}

export default page(CollectedDomainsLogic, function CollectedDomainsPage({ logic }) {
  const { domains } = logic;
  return (
    <Page title={t('我收藏的域名')} action={{ text: t('清空所有收藏'), onTap: () => logic.clear() }}>
      <Tip>
        {t(
          '域名收藏功能方便大家预订时一键导入预订，超过域名删除时间的域名，系统将自动删除记录。最多收藏30000个域名',
        )}
      </Tip>
      <ListHeader of={domains}>
        <ListSortMenu of={domains} field="ascending" orders={SORTS} />
      </ListHeader>
      <List
        of={domains}
        row={(domain) => <CollectedCard domain={domain} logic={logic} />}
        batch={{
          text: t('批量操作'),
          emptyText: t('请至少选择一条数据！'),
          // The list passes the rows themselves, so the operations can read the names without
          // looking them up again.
          onTap: (selected) => logic.chooseOperation(selected),
        }}
      />
    </Page>
  );
});

interface CollectedCardProps {
  readonly domain: CollectedDomain;
  readonly logic: CollectedDomainsLogic;
}

const CollectedCard = ({ domain, logic }: CollectedCardProps) => (
  <RecordCard
    of={logic.domains}
    row={domain}
    domain={domain.ym}
    facts={[
      { name: t('删除时间'), value: domain.scsj || '--', wide: true },
      { name: t('收藏时间'), value: domain.sj || '--', wide: true },
    ]}
    actions={[
      { text: t('取消收藏'), onTap: () => logic.remove(domain) },
      { text: t('预订抢注'), onTap: () => logic.reserve([domain]), primary: true },
    ]}
  />
);

import { getDeletedDomains, getMyDomains, type MyDomain } from '#/api/portfolio/domains';
import { toCompareKey } from '#/base/domain_names';
import type { MarketListParams } from '#/base/filter/filter_params';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import {
  domainsRegrouped,
  groupsChanged,
  myDomainsChanged,
  myListingsChanged,
  remarksChanged,
} from '#/base/topics';
import { Logic } from '#/navigation';
import { action, PagedList } from '#/state';
import { List, ListHeader, showActionSheet, Sort } from '#/ui';
import { DomainListFilter, DomainListFilterView } from '#/views/domain_list_filter';
import { NEW_OPERATIONS, OPERATIONS } from './my_domains_operations';
import { DeletedDomainCard, MyDomainRow } from './my_domains_rows';

interface MyDomainsTabType {
  readonly title: string;
  /** The server's filter for the domains of the tab. `DomainListFilter` expects the same format. */
  readonly params: JsonObject;
  /** Whether the tab shows new domains, which can still be returned to the registry. By default false. */
  readonly isNew?: boolean;
  /** Whether the tab shows domains that have left the account. By default false. */
  readonly isDeleted?: boolean;
}

/** Links contain the index of a tab, so the order must not change. */
export const TABS: readonly MyDomainsTabType[] = [
  { title: '全部', params: {} },
  { title: '待付款', params: { ymzt: '100' } },
  { title: '即将到期', params: { ymzt: '9992' } },
  { title: '已到期', params: { ymzt: '9994' } },
  { title: '出售中', params: { ymzt: '9998' } },
  { title: '放弃续费', params: { zdxf: '2' } },
  { title: '已删除', params: {}, isDeleted: true },
  { title: '新注期', params: { oksc: '1' }, isNew: true },
];

interface MyDomainsTab extends MyDomainsTabType {
  /** The search that the tab starts with. By default the tab shows all its domains. */
  readonly start?: MarketListParams;
}

export class MyDomainsTabLogic extends Logic<MyDomainsTab> {
  readonly filter = new DomainListFilter(this, {
    type: 'myDomain',
    start: this.args.start,
    search: (filter) => this.domains.search({ ...this.domains.query, filter }),
  });
  readonly domains = new PagedList({
    load: this.args.isDeleted ? getDeletedDomains : getMyDomains,
    // A domain can be deleted several times, so its name isn't unique in this list.
    key: ({ ym, scsj }) => (this.args.isDeleted ? ym + scsj : ym),
    query: { tab: this.args.params, filter: this.filter.map },
    pageSize: 50,
    reloadOn: [myDomainsChanged, myListingsChanged],
  });

  /**
   * A changed remark only updates its row: a reload would lose the scroll position and the selection. A changed group
   * reloads the list only if the list is filtered by group.
   */
  override onOpen(): void {
    remarksChanged.subscribe((remarks) => {
      this.domains.change((rows) =>
        rows.map((row) => ({ ...row, bz: remarks.get(toCompareKey(row.ym)) ?? row.bz })),
      );
    }, this.closeSignal);
    for (const topic of [domainsRegrouped, groupsChanged])
      topic.subscribe(() => {
        if (this.filter.map.ymfz) this.domains.isStale = true;
      }, this.closeSignal);
  }

  /** Sorts by date, first in ascending order. Each further tap reverses the order. */
  sort(): Promise<void> {
    const { query } = this.domains;
    return this.domains.search({ ...query, ascending: !query.ascending });
  }

  @action async chooseOperation(selected: readonly MyDomain[]): Promise<void> {
    const operation = await this.whileOpen(showActionSheet)(this.args.isNew ? NEW_OPERATIONS : OPERATIONS);
    await operation?.(selected, this);
  }
}

export function MyDomainsList({ logic }: { readonly logic: MyDomainsTabLogic }) {
  const { domains, filter } = logic;
  const { isNew, isDeleted } = logic.args;
  return (
    <>
      <DomainListFilterView of={filter} />
      <ListHeader of={domains}>
        {!isDeleted && (
          <Sort
            text={isNew ? t('截止时间') : t('到期时间')}
            ascending={domains.query.ascending}
            onTap={() => logic.sort()}
          />
        )}
      </ListHeader>
      {isDeleted ? (
        <List of={domains} infiniteScroll row={(domain) => <DeletedDomainCard domain={domain} />} />
      ) : (
        <List
          kind="rows"
          of={domains}
          infiniteScroll
          row={(domain) => <MyDomainRow domain={domain} of={domains} isNew={isNew} />}
          batch={{ text: t('批量操作'), onTap: (selected) => logic.chooseOperation(selected) }}
        />
      )}
    </>
  );
}

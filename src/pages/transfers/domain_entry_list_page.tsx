import {
  cancelDomainEntry,
  confirmHandover,
  type DomainEntry,
  getDomainEntries,
  getDomainEntryChoices,
} from '#/api/transfers/entry';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, Resource } from '#/state';
import { Amount, confirmAndSend, List, ListFilter, ListHeader, Page, RecordCard } from '#/ui';
import { entryTone } from './entry_tone';
import { domainEntryDetail } from './routes';

export class DomainEntryListLogic extends PageLogic {
  /** The states and registrars that the list can be filtered by. */
  readonly options = new Resource({ load: getDomainEntryChoices });
  readonly requests = new PagedList({
    load: getDomainEntries,
    key: ({ id }) => id,
    query: { zt: '', zcs: '' },
  });

  /** Returns the registrar's name. The rows usually contain only its code `zcs`. */
  nameOf({ zcs, registrar }: DomainEntry): string {
    return this.options.value?.zcs.find(({ value }) => value === zcs)?.label ?? registrar;
  }

  show(request: DomainEntry): Promise<void> {
    return this.open(domainEntryDetail, { ...request, registrar: this.nameOf(request) });
  }

  @action async confirmPush({ id }: DomainEntry): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('您是否确定已在对应注册商完成PUSH操作？'),
      () => this.whileOpen(confirmHandover)(id),
      this.requests,
    );
  }

  @action async cancel({ id }: DomainEntry): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('您是否确定取消该入库申请？'),
      () => this.whileOpen(cancelDomainEntry)(id),
      this.requests,
    );
  }
}

export default page(DomainEntryListLogic, function DomainEntryListPage({ logic }) {
  const { requests, options } = logic;
  return (
    <Page title={t('我的入库列表')}>
      <ListHeader of={requests}>
        <ListFilter of={requests} field="zcs" allText={t('注册商')} choices={options} />
        <ListFilter of={requests} field="zt" allText={t('状态')} choices={options} />
      </ListHeader>
      <List of={requests} row={(request) => <EntryCard request={request} logic={logic} />} />
    </Page>
  );
});

interface EntryCardProps {
  readonly request: DomainEntry;
  readonly logic: DomainEntryListLogic;
}

function EntryCard({ request, logic }: EntryCardProps) {
  const { ymlb, qian, tjsj, zt, zt_txt } = request;
  return (
    <RecordCard
      domain={ymlb[0]}
      tag={ymlb.length > 1 && String(ymlb.length)}
      state={{ text: tServer(zt_txt), tone: entryTone(request) }}
      onTap={() => logic.show(request)}
      facts={[
        { name: t('所需费用'), value: <Amount value={qian} size={13} /> },
        { name: t('注册商'), value: tServer(logic.nameOf(request)) || '--' },
        { name: t('提交时间'), value: tjsj, wide: true },
      ]}
      actions={[
        zt === 1 && { text: t('我已PUSH'), onTap: () => logic.confirmPush(request), primary: true },
        (zt === 0 || zt === 1) && { text: t('取消'), onTap: () => logic.cancel(request) },
      ]}
    />
  );
}

import { deleteNameServerSet, getNameServerSets, type NameServerSet, serversOf } from '#/api/dns/servers';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { action, BatchRun, each, PagedList } from '#/state';
import { ask, askAndSend, batchTold, List, Page, RecordCard, Text } from '#/ui';

export class NameServerSetListLogic extends PageLogic {
  readonly sets = new PagedList({ load: getNameServerSets, key: ({ id }) => id, keepTicks: true });

  @action async remove(set: NameServerSet): Promise<void> {
    await this.own(askAndSend)(
      t('是否确定删除此条数据？'),
      () => this.own(deleteNameServerSet)(set),
      this.sets,
      t('删除成功！'),
    );
  }

  @action async removeChosen(chosen: readonly NameServerSet[]): Promise<void> {
    if (!(await this.own(ask)(t('确定删除所选DNS吗？')))) return;
    const run = new BatchRun({
      items: chosen,
      send: each((set) => deleteNameServerSet(set)),
      stopAtFailure: true,
      until: this.closed,
    });
    await batchTold(run, { done: t('删除成功！') });
    await this.sets.refresh();
  }
}

/** The sets of name servers that the account has saved. */
export default page(NameServerSetListLogic, function NameServerSetListPage({ logic }) {
  return (
    <Page title={t('DNS管理')}>
      <List
        cards
        of={logic.sets}
        row={(set) => <SetCard set={set} logic={logic} />}
        batch={{ text: t('批量删除'), onTap: (chosen) => logic.removeChosen(chosen) }}
      />
    </Page>
  );
});

interface SetCardProps {
  readonly set: NameServerSet;
  readonly logic: NameServerSetListLogic;
}

function SetCard({ set, logic }: SetCardProps) {
  const servers = serversOf(set);
  return (
    <RecordCard
      of={logic.sets}
      row={set}
      title={
        <Text face="names" size={15} bold>
          {servers.join(' | ')}
        </Text>
      }
      facts={[
        { name: t('添加时间'), value: set.sj, wide: true },
        { name: t('添加数量'), value: servers.length },
        { name: t('备注'), value: set.sm },
      ]}
      actions={[{ text: t('删除'), onTap: () => logic.remove(set) }]}
    />
  );
}

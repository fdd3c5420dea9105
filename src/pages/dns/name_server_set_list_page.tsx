/*
 * Lists the account's saved sets of name servers and deletes them, one at a time from a card or
 * several through the batch button. Both ways ask first and work on the same `sets` list.
 */
import { deleteNameServerSet, getNameServerSets, type NameServerSet, serversOf } from '#/api/dns/servers';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, PagedList } from '#/state';
import { confirmAndRun, confirmAndSend, List, Page, RecordCard, Text } from '#/ui';

export class NameServerSetListLogic extends PageLogic {
  readonly sets = new PagedList({ load: getNameServerSets, key: ({ id }) => id, keepSelection: true });

  /**
   * The deletion is passed as a function, not as a running request, so that nothing is sent before
   * the user confirms. `msg` comes after the spread because the later property wins.
   */
  @action async remove(set: NameServerSet): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('是否确定删除此条数据？'),
      // Leaves out the server's message, so that the text below appears instead.
      async () => ({ ...(await this.whileOpen(deleteNameServerSet)(set)), msg: '' }),
      this.sets,
      t('删除成功！'),
    );
  }

  @action async removeSelected(selected: readonly NameServerSet[]): Promise<void> {
    await confirmAndRun(this, selected, (set, options) => deleteNameServerSet.with(options)(set), {
      question: t('确定删除所选DNS吗？'),
      stopAtFailure: true,
      signal: this.closeSignal,
    });
    // Runs even if the batch stopped at a failure, since sets deleted before that point must
    // disappear from the list.
    await this.sets.refresh();
  }
}

export default page(NameServerSetListLogic, function NameServerSetListPage({ logic }) {
  return (
    <Page title={t('DNS管理')}>
      <List
        of={logic.sets}
        row={(set) => <SetCard set={set} logic={logic} />}
        batch={{ text: t('批量删除'), onTap: (selected) => logic.removeSelected(selected) }}
      />
    </Page>
  );
});

interface SetCardProps {
  readonly set: NameServerSet;
  readonly logic: NameServerSetListLogic;
}

function SetCard({ set, logic }: SetCardProps) {
  // Split once for both uses, so the title and the count agree: two servers give "a | b" and 2.
  const servers = serversOf(set);
  return (
    <RecordCard
      of={logic.sets}
      row={set}
      title={
        <Text font="names" size={15} bold>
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

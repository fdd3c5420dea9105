/*
 * Lists the user's domain groups and lets the user add, edit, count and delete them. Adding and
 * editing go through the sheet of `editGroup`, and every successful change is published as
 * `groupsChanged` so that other views can follow. The number of domains isn't part of the loaded
 * list: it is requested for one group at a time and patched into the row.
 */
import { deleteGroup, type DomainGroup, getGroups, getGroupSize } from '#/api/portfolio/groups';
import { t, tServer } from '#/base/i18n';
import { groupsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import {
  confirmAndRun,
  Link,
  List,
  Page,
  RecordCard,
  showAnswer,
  showConfirm,
  Tag,
  Text,
  Tip,
  toast,
} from '#/ui';
import { editGroup } from './edit_group';

/**
 * Adds to the server's group a value that exists only in this list, so that the count can be kept
 * with its row.
 */
interface Group extends DomainGroup {
  /** The number of domains, as text. Undefined until the user taps "查询". */
  readonly count?: string;
}

export class GroupManageLogic extends PageLogic {
  readonly groups = new PagedList<Group>({
    load: getGroups,
    key: ({ id }) => id,
    itemName: '分组',
  });

  /**
   * Handles both cases: without `group` the sheet creates one. A closed sheet gives undefined and
   * ends here, without a message or a reload. The refresh passed to the sheet is for a save whose
   * reply never came.
   */
  @action async addOrEdit(group?: Group): Promise<void> {
    if (!(await this.whileOpen(editGroup)(group, () => this.groups.refresh()))) return;
    toast(group ? t('修改成功！') : t('添加成功！'));
    groupsChanged.publish();
    await this.groups.refresh();
  }

  @action async count({ id }: Group): Promise<void> {
    // The server is asked before the row is patched, so a failed request leaves the link in place
    // and the user can tap it again.
    this.groups.patch(id, { count: await this.whileOpen(getGroupSize)(id) });
  }

  @action async remove({ id }: Group): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('是否删除该条数据？')))) return;
    const answer = await reloadIfUnknown(this.whileOpen(deleteGroup)(id), () => this.groups.refresh());
    // A code below 1 means that the group wasn't deleted. Its row must stay, and the server's
    // answer tells the user why.
    if (answer.code < 1) return showAnswer(answer);
    // The answer is known to be good, so the row is taken out without loading the list again.
    this.groups.remove(id);
    toast(t('删除成功'));
    groupsChanged.publish();
  }

  @action async removeSelected(selected: readonly Group[]): Promise<void> {
    const run = await confirmAndRun(this, selected, ({ id }, options) => deleteGroup.with(options)(id), {
      question: t('是否删除选中的分组？'),
      done: t('删除成功'),
    });
    // Subscribers are told only if the run has effects. The list is refreshed in either case,
    // because some deletions may have failed and others not.
    if (run.hasEffects) groupsChanged.publish();
    await this.groups.refresh();
  }
}

export default page(GroupManageLogic, function GroupManagePage({ logic }) {
  return (
    <Page title={t('管理域名分组')} action={{ text: t('添加分组'), onTap: () => logic.addOrEdit() }}>
      <Tip>{t('域名分组功能，让您管理域名变得更方便。')}</Tip>
      <List
        of={logic.groups}
        row={(group) => <GroupCard group={group} logic={logic} />}
        batch={{
          text: t('批量删除'),
          emptyText: t('请至少选择一个分组'),
          onTap: (selected) => logic.removeSelected(selected),
        }}
      />
    </Page>
  );
});

interface GroupCardProps {
  readonly group: Group;
  readonly logic: GroupManageLogic;
}

function GroupCard({ group, logic }: GroupCardProps) {
  const { mc, dptxt, px, bz, sj, count } = group;
  // An undefined or empty count gives the link that requests it. A loaded count replaces the link,
  // and its fact then takes the full width, as it can hold several tags.
  const number = count ? (
    <Counts of={tServer(count)} />
  ) : (
    <Link onTap={() => logic.count(group)}>{t('查询')}</Link>
  );
  return (
    <RecordCard
      of={logic.groups}
      row={group}
      title={mc + tServer(dptxt)}
      facts={[
        { name: t('域名数量'), value: number, wide: !!count },
        { name: t('排序'), value: px },
        { name: t('分组备注'), value: bz, wide: true },
        { name: t('添加时间'), value: sj, wide: true },
      ]}
      actions={[
        { text: t('编辑'), onTap: () => logic.addOrEdit(group) },
        { text: t('删除'), onTap: () => logic.remove(group) },
      ]}
    />
  );
}

/** Shows each count in the text, such as "我的域名:12", as a tag. Shows the whole text if it has no counts. */
function Counts({ of: text }: { readonly of: string }) {
  // The parts must be separated by white space: "a:1 b:2" gives two tags, but "a:1,b:2" is a
  // single match, because `\S+` runs up to the last colon that is followed by digits. Without a
  // match the result is null, not an empty array.
  const counts = text.match(/\S+:\d+/g);
  if (!counts) return <Text tone="success">{text}</Text>;
  // The space after each tag separates it from the next one.
  return counts.flatMap((count) => [
    <Tag key={count} tone="success">
      {count}
    </Tag>,
    ' ',
  ]);
}

/*
 * Lists the user's reminders and lets them edit, delete, export or mute them. One paged list feeds
 * the page: its rows become cards, and its `extra` data holds the kinds of reminders and which of
 * them are off. After a change, the logic either patches the row, refreshes the list, or publishes
 * `remindersDeleted`, to which the list itself listens. Deletions on the batch page reach the list
 * by the same topic.
 */
import {
  canOrder,
  deleteReminders,
  editReminder,
  getReminders,
  ignoreReminderKinds,
  type Reminder,
  type ReminderKind,
  reminderState,
} from '#/api/backorders/reminders';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { remindersDeleted } from '#/base/topics';
import { domainWhoIsLink } from '#/base/web_links';
import { open, openInPlaceOf, openWebPage, page, PageLogic } from '#/navigation';
import { action, isBusy, PagedList, reloadIfUnknown } from '#/state';
import {
  askText,
  Card,
  List,
  ListFilter,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  Row,
  sendAndReload,
  showActionSheet,
  showConfirm,
  Switch,
  Text,
  Tip,
} from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';
import { batchExport } from '../portfolio/routes';
import { backorderDomains, reminderAdd, reminderDelete, reminderList } from './routes';

export class ReminderListLogic extends PageLogic {
  readonly reminders = new PagedList({
    load: getReminders,
    // The list finds rows by `id`, and `edit` patches by it, while the requests to the server name
    // a reminder by its domain `ym`.
    key: ({ id }) => id,
    query: { zt: '', sou: '' },
    reloadOn: [remindersDeleted],
  });

  /**
   * Turns one kind of reminder off or on. The request replaces the whole list of kinds that are off, so a tap is
   * ignored while another change is running.
   */
  @action async ignore({ lx }: ReminderKind): Promise<void> {
    if (isBusy(this, 'ignore')) return;
    // `extra` comes with the loaded list. The assertion holds because the switches that call this
    // method are drawn only from `extra`.
    const { ydtxpc_lx: kinds, ydtxpc_sz: off } = this.reminders.extra!;
    // Keeps each code whose state is off after the tap: the comparison leaves the other kinds as
    // they are and flips the tapped one. With kinds a, b, c and only b off, tapping c sends [b,
    // c], and tapping b sends an empty list.
    const codes = kinds.map((kind) => kind.lx).filter((code) => off.includes(code) !== (code === lx));
    const sending = this.whileOpen(ignoreReminderKinds)(codes);
    // The switches read their state from `extra`, so they show the change only after this refresh.
    await sendAndReload(sending, () => this.reminders.refresh(), t('设置成功'));
  }

  @action async edit({ id, ym, bz }: Reminder): Promise<void> {
    const title = t('修改“{name}”备注', { name: toDisplayDomain(ym) });
    const typed = await this.whileOpen(askText)({
      kind: 'text',
      title,
      placeholder: t('请输入备注'),
      value: bz,
    });
    // Only undefined means cancelled. An empty text goes on and clears the remark, and the card
    // then shows '--'.
    if (typed === undefined) return;
    const remark = typed.trim();
    // The row is patched only once this has resolved; a rejection skips the patch and the row
    // keeps its old remark.
    await reloadIfUnknown(this.whileOpen(editReminder)(ym, remark), () => this.reminders.refresh());
    this.reminders.patch(id, { bz: remark });
  }

  /**
   * Doesn't take the row out itself. Publishing the topic reloads this list through `reloadOn`,
   * along with any other listener.
   */
  @action async remove({ ym }: Reminder): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('真的删除该条提醒吗?')))) return;
    await sendAndReload(this.whileOpen(deleteReminders)([ym]), () => remindersDeleted.publish());
  }

  @action async chooseOperation(selected: readonly Reminder[]): Promise<void> {
    // The menu's values are routes, and both take a list of domain names, so one call can open
    // whichever was chosen. Without a choice, `target` is undefined and nothing opens.
    const target = await this.whileOpen(showActionSheet)({ 批量删除: reminderDelete, 批量导出: batchExport });
    if (target)
      await this.open(
        target,
        selected.map(({ ym }) => ym),
      );
  }
}

/** Lists the domains for which the user gets a reminder as soon as they can be ordered. */
export default page(ReminderListLogic, function ReminderListPage({ logic }) {
  const { reminders } = logic;
  return (
    <Page
      title={
        <ListSearch
          of={reminders}
          field="sou"
          placeholder={t('搜索你要搜索的域名')}
          question={{ placeholder: t('请输入你要搜索的域名') }}
        />
      }
      action={{
        text: t('新增'),
        // Names both the form and this list as pages to replace, so switching between them doesn't
        // pile up pages. The empty array starts the form without domains.
        onTap: () => openInPlaceOf([reminderAdd, reminderList], reminderAdd, []),
      }}
    >
      <Tip>{t('如果此域名进入了删除列表中我们会通过邮件及站内短信的方式提醒您，请保持关注。')}</Tip>
      <ListHeader of={reminders}>
        <ListFilter
          of={reminders}
          field="zt"
          allText={t('所有')}
          title={t('检测状态')}
          choices={{ 可预订: '1', 不可预订: '2' }}
        />
      </ListHeader>
      <List
        of={reminders}
        header={<IgnoredKinds logic={logic} />}
        row={(reminder) => <ReminderCard reminder={reminder} logic={logic} />}
        batch={{
          text: t('批量操作'),
          emptyText: false,
          onTap: (selected) => logic.chooseOperation(selected),
        }}
      />
    </Page>
  );
});

interface LogicProps {
  readonly logic: ReminderListLogic;
}

/** The switches that mute kinds of reminders. While a switch is on, the server sends no reminders of this kind. */
function IgnoredKinds({ logic }: LogicProps) {
  // `extra` is undefined before the first load. The defaults then give no kinds, and the card is
  // left out.
  const { ydtxpc_lx: kinds = [], ydtxpc_sz: off = [] } = logic.reminders.extra ?? {};
  if (kinds.length === 0) return null;
  return (
    <Card>
      <Row wrap gap={24}>
        {kinds.map((kind) => (
          <Row key={kind.lx} gap={8}>
            <Text size={13}>{tServer(kind.mc)}</Text>
            <Switch
              checked={off.includes(kind.lx)}
              onTap={() => logic.ignore(kind)}
              label={tServer(kind.mc)}
            />
          </Row>
        ))}
      </Row>
    </Card>
  );
}

interface ReminderCardProps extends LogicProps {
  readonly reminder: Reminder;
}

/**
 * Draws one reminder. `canOrder` decides both the tone and the tap: a domain that can be ordered
 * opens the order form with that one name, any other opens its WHOIS web page.
 */
function ReminderCard({ reminder, logic }: ReminderCardProps) {
  const { ym, bz, sj } = reminder;
  const isOpen = canOrder(reminder);
  return (
    <RecordCard
      of={logic.reminders}
      row={reminder}
      domain={ym}
      state={{ text: tServer(reminderState(reminder)), tone: isOpen ? 'success' : 'warning' }}
      onTap={() => (isOpen ? open(backorderDomains, [ym]) : openWebPage(domainWhoIsLink(ym)))}
      facts={[
        { name: t('备注'), value: bz || '--', wide: true },
        { name: t('提交时间'), value: sj, wide: true },
      ]}
      actions={[
        { text: t('设置备注'), picture: icRemarkEdit, onTap: () => logic.edit(reminder) },
        { text: t('删除'), onTap: () => logic.remove(reminder) },
      ]}
    />
  );
}

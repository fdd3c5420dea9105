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
import { hkString, t } from '#/base/texts';
import { remindersDeleted } from '#/base/topics';
import { domainWhoIsLink } from '#/base/web_links';
import { open, openInPlaceOf, page, PageLogic, toWeb } from '#/navigation';
import { action, busy, orReload, PagedList } from '#/state';
import {
  ask,
  askOne,
  askText,
  Card,
  List,
  ListChoice,
  ListHead,
  ListSearch,
  Page,
  RecordCard,
  Row,
  say,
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
    key: ({ id }) => id,
    query: { zt: '', sou: '' },
    reloadOn: [remindersDeleted],
    until: this.closed,
  });

  /** Turns reminders of a kind off, or on again. The server gets all that are off, so one change waits for the last. */
  @action async ignore({ lx }: ReminderKind): Promise<void> {
    if (busy(this, 'ignore')) return;
    const { ydtxpc_lx: kinds, ydtxpc_sz: off } = this.reminders.extra!;
    const codes = kinds.map((kind) => kind.lx).filter((code) => off.includes(code) !== (code === lx));
    const reload = () => this.reminders.refresh();
    say(await orReload(this.own(ignoreReminderKinds)(codes), reload), t('设置成功'));
    await reload();
  }

  @action async edit({ id, ym, bz }: Reminder): Promise<void> {
    const title = t('修改“{name}”备注', { name: toDisplayDomain(ym) });
    const typed = await this.own(askText)({ title, hint: t('请输入备注'), value: bz });
    if (typed === undefined) return;
    const remark = typed.trim();
    await orReload(this.own(editReminder)(ym, remark), () => this.reminders.refresh());
    this.reminders.patch(id, { bz: remark });
  }

  @action async remove({ ym }: Reminder): Promise<void> {
    if (!(await this.own(ask)(t('真的删除该条提醒吗?')))) return;
    const news = () => remindersDeleted.send();
    say(await orReload(this.own(deleteReminders)([ym]), news));
    news();
  }

  @action async operate(chosen: readonly Reminder[]): Promise<void> {
    const target = await this.own(askOne)({ 批量删除: reminderDelete, 批量导出: batchExport });
    if (target)
      await this.own(open)(
        target,
        chosen.map(({ ym }) => ym),
      );
  }
}

/** The domains of others of which the user wants to hear once they can be ordered. */
export default page(ReminderListLogic, function ReminderListPage({ logic }) {
  const { reminders } = logic;
  return (
    <Page
      title={
        <ListSearch
          of={reminders}
          by="sou"
          hint={t('搜索你要搜索的域名')}
          question={{ hint: t('请输入你要搜索的域名') }}
        />
      }
      action={{
        text: t('新增'),
        onTap: () => openInPlaceOf([reminderAdd, reminderList], reminderAdd, []),
      }}
    >
      <Tip>{t('如果此域名进入了删除列表中我们会通过邮件及站内短信的方式提醒您，请保持关注。')}</Tip>
      <ListHead of={reminders}>
        <ListChoice
          of={reminders}
          by="zt"
          all={t('所有')}
          title={t('检测状态')}
          choices={{ 可预订: '1', 不可预订: '2' }}
        />
      </ListHead>
      <List
        cards
        of={reminders}
        head={<IgnoredKinds logic={logic} />}
        row={(reminder) => <ReminderCard reminder={reminder} logic={logic} />}
        batch={{ text: t('批量操作'), none: false, onTap: (chosen) => logic.operate(chosen) }}
      />
    </Page>
  );
});

interface Of {
  readonly logic: ReminderListLogic;
}

/** The kinds of reminders that the user can do without: what is on doesn't come. */
function IgnoredKinds({ logic }: Of) {
  const { ydtxpc_lx: kinds = [], ydtxpc_sz: off = [] } = logic.reminders.extra ?? {};
  if (kinds.length === 0) return null;
  return (
    <Card>
      <Row wrap gap={12}>
        {kinds.map((kind) => (
          <Row key={kind.lx} gap={8}>
            <Text size={13}>{hkString(kind.mc)}</Text>
            <Switch on={off.includes(kind.lx)} onTap={() => logic.ignore(kind)} label={hkString(kind.mc)} />
          </Row>
        ))}
      </Row>
    </Card>
  );
}

interface ReminderCardProps extends Of {
  readonly reminder: Reminder;
}

function ReminderCard({ reminder, logic }: ReminderCardProps) {
  const { ym, bz, sj } = reminder;
  const isOpen = canOrder(reminder);
  return (
    <RecordCard
      of={logic.reminders}
      row={reminder}
      domain={ym}
      state={{ text: hkString(reminderState(reminder)), tone: isOpen ? 'success' : 'warning' }}
      onTap={() => (isOpen ? open(backorderDomains, [ym]) : toWeb(domainWhoIsLink(ym)))}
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

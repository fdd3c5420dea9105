import { deleteReminders } from '#/api/backorders/reminders';
import { t } from '#/base/texts';
import { remindersDeleted } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, orReload, Rules } from '#/state';
import { ask, DomainLinesInput, FormPage, say, Tip, toast } from '#/ui';

export class ReminderDeleteLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({ orders: 'nothing', domains: this.args, max: 300 });
  readonly rules = new Rules({
    domains: () => this.domains.wrong(undefined, t('请输入您要添加提醒的域名列表！')),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    if (!(await this.own(ask)(t('您是否确定操作？')))) return;
    const news = () => remindersDeleted.send();
    const answer = await orReload(this.own(deleteReminders)(this.domains.all), news);
    news();
    say(answer);
    this.domains.text = '';
  }
}

export default page(ReminderDeleteLogic, function ReminderDeletePage({ logic }) {
  return (
    <FormPage title={t('批量删除提醒')} submit={{ text: t('删除'), onTap: () => logic.submit() }}>
      <Tip>{t('批量删除预订提醒，删除后无法恢复。')}</Tip>
      <DomainLinesInput
        of={logic.domains}
        hint={t('请输入域名，每行一个，最多300个')}
        lines={14}
        wrong={logic.rules.wrong('domains')}
      />
    </FormPage>
  );
});

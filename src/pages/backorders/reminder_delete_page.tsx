/*
 * Deletes the reminders of many domains at once. The lines are validated first, then the user
 * confirms, and only then is the request sent. Success is announced through `remindersDeleted`,
 * which makes the reminder list reload without this page knowing it.
 */
import { deleteReminders } from '#/api/backorders/reminders';
import { t } from '#/base/i18n';
import { remindersDeleted } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, Validator } from '#/state';
import { DomainLinesInput, FormPage, sendAndReload, showConfirm, Tip, toast } from '#/ui';

export class ReminderDeleteLogic extends PageLogic<readonly string[]> {
  /**
   * The limit of 300 also stands in the placeholder text below, so change both together.
   */
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args, max: 300 });
  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('请输入您要添加提醒的域名列表！')),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作？')))) return;
    // If this call rejects, the next line isn't reached and the entered domains stay.
    await sendAndReload(this.whileOpen(deleteReminders)(this.domains.all), () => remindersDeleted.publish());
    this.domains.text = '';
  }
}

export default page(ReminderDeleteLogic, function ReminderDeletePage({ logic }) {
  return (
    <FormPage title={t('批量删除提醒')} submit={{ text: t('删除'), onTap: () => logic.submit() }}>
      <Tip>{t('批量删除预订提醒，删除后无法恢复。')}</Tip>
      <DomainLinesInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个，最多300个')}
        lines={14}
        error={logic.rules.error('domains')}
      />
    </FormPage>
  );
});

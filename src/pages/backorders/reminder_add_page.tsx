/*
 * Lets the user enter domains and one remark, and asks the server to remind them about these
 * domains. `submit` validates, sends everything as one run, and passes that run itself to the
 * result page. The form is emptied only after a run with results, so a failed request leaves the
 * input in place.
 */
import { addReminders } from '#/api/backorders/reminders';
import { matchAnswers, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, BatchRun, DomainLines, state, Validator } from '#/state';
import { Card, DomainLinesInput, FieldRow, FormPage, Tip, toast } from '#/ui';
import { reminderAddResult, reminderList } from './routes';

export class ReminderAddLogic extends PageLogic<readonly string[]> {
  /**
   * Starts with the domains given to the page. As nothing clears the lines by itself, `submit` has
   * to do it.
   */
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args });
  @state accessor remark = '';
  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('请输入您要添加提醒的域名列表！')),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const remark = this.remark.trim();
    // The infinite batch size puts all domains into a single request, which fits because they
    // share one remark. `matchAnswers` then assigns the replies to the domains, so each gets its
    // own outcome.
    const run = new BatchRun<string, ServerAnswer>({
      items: this.domains.all,
      batchSize: Infinity,
      send: async (domains, options) =>
        matchAnswers(domains, await addReminders.with(options)(domains, remark)),
    });
    await run.send();
    if (!run.hasResults) return; // the request has failed, and a toast has shown the reason
    // The result page works on this same object, so it must get the run and not a copy of its
    // outcomes.
    await this.open(reminderAddResult, run);
    [this.domains.text, this.remark] = ['', ''];
  }
}

export default page(ReminderAddLogic, function ReminderAddPage({ logic }) {
  return (
    <FormPage
      title={t('添加提醒')}
      action={{ text: t('查看'), onTap: () => open(reminderList) }}
      submit={{ text: t('添加'), onTap: () => logic.submit() }}
    >
      <Tip>
        {t(
          '功能介绍：添加域名后如果此域名出现在本站过期域名可预订抢注列表中，我们会通过邮件及站内短信的方式提醒您，让您不错过一个好域名。',
        )}
      </Tip>
      <DomainLinesInput
        of={logic.domains}
        title={t('域名')}
        placeholder={t('请输入域名，每行一个')}
        lines={8}
        error={logic.rules.error('domains')}
      />
      <Card>
        <FieldRow
          of={logic}
          field="remark"
          kind="text"
          label={t('备注')}
          placeholder={t('请输入域名备注，方便记录域名特性，最多25个字')}
          lines={2}
          maxLength={25}
        />
      </Card>
    </FormPage>
  );
});

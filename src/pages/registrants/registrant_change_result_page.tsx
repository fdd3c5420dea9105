import { changeRegistrants } from '#/api/registrants';
import { matchAnswers, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { BatchRun } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { RegistrantChangeParams } from './params';
import { registrantTemplateManage } from './routes';

export class RegistrantChangeResultLogic extends PageLogic<RegistrantChangeParams> {
  readonly run = new BatchRun<string, ServerAnswer>({
    // Without a registrant template, no request is sent.
    items: this.args.mbid ? this.args.domains : [],
    batchSize: Infinity,
    send: async (domains, options) => {
      const { fzid, mbid } = this.args;
      return matchAnswers(domains, await changeRegistrants.with(options)(domains, fzid, mbid));
    },
    idempotentCall: changeRegistrants,
    signal: this.closeSignal,
    changes: [myDomainsChanged],
  });

  override async onOpen(): Promise<void> {
    await this.run.send();
    const { outcomes, answered, succeeded } = this.run;
    if (answered.length === 0) return;
    trackEvent('domain_change', {
      totalCount: outcomes.length,
      successCount: succeeded.length,
      failCount: outcomes.length - succeeded.length,
    });
  }
}

/** Changes the registrant of the domains, and shows the result for each domain. */
export default page(RegistrantChangeResultLogic, function RegistrantChangeResultPage({ logic }) {
  return (
    <ResultPage
      title={t('修改') + t('结果')}
      action={{ text: t('管理模板'), onTap: () => open(registrantTemplateManage) }}
      of={logic.run}
      row={(outcome, handlers) => <OutcomeCard of={outcome} domain={outcome.item} {...handlers} />}
    />
  );
});

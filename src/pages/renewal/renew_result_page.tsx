import { renewDomains } from '#/api/renewal';
import { matchAnswers, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { BatchRun } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { RenewResultParams } from './params';
import { renewList } from './routes';

export class RenewResultLogic extends PageLogic<RenewResultParams> {
  readonly run = new BatchRun<RenewResultParams['list'][number], ServerAnswer>({
    items: this.args.list,
    batchSize: 10,
    send: async (group, options) => {
      const domains = group.map(({ ym }) => ym);
      const expensive = group.filter(({ yijia }) => yijia === '1');
      const agreed = expensive.map(({ ym, qr }) => `${ym}|${qr}`);
      return matchAnswers(
        domains,
        await renewDomains.with(options)(domains, this.args.terms, { qr: agreed }),
      );
    },
    idempotentCall: renewDomains,
    signal: this.closeSignal,
    changes: [myDomainsChanged],
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/**
 * Renews the domains that were selected on the check page. There is no retry button, because a domain could be paid for
 * twice.
 */
export default page(RenewResultLogic, function RenewResultPage({ logic }) {
  const { run } = logic;
  return (
    <ResultPage
      title={t('域名续费结果')}
      of={run}
      totals="words"
      action={
        run.unknown.length > 0 && !run.isRunning
          ? { text: t('续费列表'), onTap: () => open(renewList) }
          : undefined
      }
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
      bottom={false}
    />
  );
});

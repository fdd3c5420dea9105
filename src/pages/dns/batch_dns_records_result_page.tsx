import { type DnsSubmission, dnsSubmissionRun } from '#/api/dns/batch';
import { t, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { OutcomeCard, ResultPage, showConfirm } from '#/ui';
import { dnsTemplateManage } from './routes';

/** Sends the records as soon as the page opens, because the user has already confirmed. */
export class BatchDnsRecordsResultLogic extends PageLogic<DnsSubmission> {
  readonly run = dnsSubmissionRun(this.args, this.closeSignal);

  override onOpen(): Promise<void> {
    return this.run.send();
  }

  override canLeave(): boolean | Promise<boolean> {
    return (
      !this.run.isRunning ||
      this.whileOpen(showConfirm)(t('解析记录正在提交，离开后剩余的记录将不再提交。确定离开吗？'))
    );
  }
}

export default page(BatchDnsRecordsResultLogic, function BatchDnsRecordsResultPage({ logic }) {
  return (
    <ResultPage
      title={t('批量解析结果')}
      of={logic.run}
      totals="cells"
      unit={t('个')}
      action={{ text: t('管理模板'), onTap: () => open(dnsTemplateManage) }}
      row={(outcome, handlers) => {
        const [domain, host, type, value, line = '', ...more] = outcome.item.split('|');
        const about = [host, type, value, tServer(line), ...more].join(' ');
        return <OutcomeCard of={outcome} domain={domain} about={about} {...handlers} />;
      }}
    />
  );
});

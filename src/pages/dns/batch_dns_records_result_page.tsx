import { type DnsSubmission, dnsSubmissionRun } from '#/api/dns/batch';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { ask, OutcomeCard, ResultPage } from '#/ui';
import { dnsTemplateManage } from './routes';

/** Makes the records as soon as it opens: the user has agreed before. */
export class BatchDnsRecordsResultLogic extends PageLogic<DnsSubmission> {
  readonly run = dnsSubmissionRun(this.args, this.closed);

  override opened(): Promise<void> {
    return this.run.send();
  }

  override mayLeave(): boolean | Promise<boolean> {
    return (
      !this.run.running || this.own(ask)(t('解析记录正在提交，离开后剩余的记录将不再提交。确定离开吗？'))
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
      row={(outcome, taps) => {
        const [domain, ...record] = outcome.item.split('|');
        return <OutcomeCard of={outcome} domain={domain} about={record.join(' ')} {...taps} />;
      }}
    />
  );
});

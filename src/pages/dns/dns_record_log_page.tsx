import { getDnsRecordChanges, getDnsRecordInfo } from '#/api/dns/records';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, isBusy, Resource } from '#/state';
import { Page, useAutoLoad } from '#/ui';
import { ChangeLog } from './change_log';

/** The page gets the domain name as its argument. */
export class DnsRecordLogLogic extends PageLogic<string> {
  readonly changes = new Resource({ load: (options) => getDnsRecordChanges.with(options)(this.args) });
  /**
   * The number that the title shows, such as 3 in "[解析3号]". 0 if the server sends none. Then the title has no number.
   */
  readonly number = new Resource({
    load: async (options) => (await getDnsRecordInfo.with(options)(this.args)).data?.jx ?? 0,
  });

  @action async reload(): Promise<void> {
    await Promise.all([this.changes.refresh(), this.number.refresh()]);
  }
}

export default page(DnsRecordLogLogic, function DnsRecordLogPage({ logic }) {
  useAutoLoad(logic.number);
  const { value: number = 0 } = logic.number;
  const which = number > 0 ? t('[解析{number}号]', { number }) : '';
  return (
    <Page
      title={t('解析日志')}
      action={{ text: isBusy(logic, 'reload') ? t('重载中') : t('重载'), onTap: () => logic.reload() }}
    >
      <ChangeLog
        title={t('域名{which}操作日志（最近10条）', { which })}
        of={logic.changes}
        change={({ sj, czlx, czsm }) => ({ at: sj, action: czlx, about: czsm })}
      />
    </Page>
  );
});

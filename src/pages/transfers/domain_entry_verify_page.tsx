import { renewalPrice } from '#/api/renewal';
import { checkDomainEntry, submitDomainEntry } from '#/api/transfers/entry';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { traceEvent } from '#/services/usage_events';
import { orReload, action, type Checked, Checks } from '#/state';
import { said, askOfChecked, CheckPage, inTone, neededTotal, sayAndAsk } from '#/ui';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';
import type { DomainEntryVerifyParams } from './params';
import { domainEntryList } from './routes';

type Answer = Awaited<ReturnType<typeof checkDomainEntry>>;

/** What the server says as long as the account may not enter such domains: a ticket helps. */
const NEEDS_PERMISSION = 'CN域名入库,请先完成授权!';

export class DomainEntryVerifyLogic extends PageLogic<DomainEntryVerifyParams> {
  readonly checks = new Checks<Answer>({
    order: submitDomainEntry,
    lines: this.args.domains,
    ask: (ym, manner) => checkDomainEntry.with(manner)(this.args.zcs, ym),
    fee: ({ danjia }) => renewalPrice({ qian: danjia }),
    until: this.closed,
  });

  override opened(): Promise<void> {
    return this.checks.start();
  }

  @action async submit(chosen: readonly Checked<Answer>[]): Promise<void> {
    const { checks } = this;
    const question = t('当前共提交{count}个域名，共需入库费用{total}元(优先使用入库券)，是否确认入库？', {
      count: inTone('error', chosen.length),
      total: inTone('error', Math.round(neededTotal(checks))),
    });
    if (!(await this.own(askOfChecked)(checks, question))) return;
    const { zcs, zid } = this.args;
    const domains = chosen.map(({ item }) => item);
    // They are not to go twice, not even with all others.
    const untick = () => checks.list.ticks.clear();
    const answer = await orReload(this.own(submitDomainEntry)(domains, zcs, zid), untick);
    for (const check of chosen) checks.drop(check);
    const label = answer.code === 1 ? 'success' : 'fail';
    traceEvent('domain_out_put', { label, totalCount: domains.length });
    if (await sayAndAsk(this, said(answer))) await this.own(open)(domainEntryList);
  }
}

export default page(DomainEntryVerifyLogic, function DomainEntryVerifyPage({ logic }) {
  return (
    <CheckPage
      title={t('外部域名入库验证')}
      action={{ text: t('查看'), onTap: () => open(domainEntryList) }}
      of={logic.checks}
      onSubmit={(chosen) => logic.submit(chosen)}
      none={t('请先勾选需要入库的域名！')}
      fee={t('入库费用：')}
      links={({ result }) => [
        result?.msg === NEEDS_PERMISSION && {
          text: `[${t('立即申请')}]`,
          onTap: () => open(ticketAdd, { title: t(TICKETS.entry) }),
        },
      ]}
    />
  );
});

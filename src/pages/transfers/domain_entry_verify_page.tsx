import { checkDomainEntry, submitDomainEntry } from '#/api/transfers/entry';
import { t } from '#/base/i18n';
import { amountText, parseAmount } from '#/base/money';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, type CheckedLine, Checks, reloadIfUnknown, sendWanted } from '#/state';
import { answerText, CheckPage, confirmChecked, confirmOrToast, inTone } from '#/ui';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';
import type { DomainEntryVerifyParams } from './params';
import { domainEntryList } from './routes';

type Answer = Awaited<ReturnType<typeof checkDomainEntry>>;

/**
 * The server's message if the account has no permission for these domains. The user can request this permission with a
 * support ticket.
 */
const NEEDS_PERMISSION = 'CN域名入库,请先完成授权!';

export class DomainEntryVerifyLogic extends PageLogic<DomainEntryVerifyParams> {
  readonly checks = new Checks<Answer>({
    idempotentCall: submitDomainEntry,
    lines: this.args.domains,
    check: (ym, options) => checkDomainEntry.with(options)(this.args.zcs, ym),
    fee: ({ danjia }) => parseAmount(danjia),
    needsFee: true,
    page: this,
  });

  override onOpen(): Promise<void> {
    return this.checks.start();
  }

  @action async submit(selected: readonly CheckedLine<Answer>[]): Promise<void> {
    const { checks } = this;
    const question = t('当前共提交{count}个域名，共需入库费用{total}元(优先使用入库券)，是否确认入库？', {
      count: inTone('error', selected.length),
      total: inTone('error', amountText(Math.round(checks.total))),
    });
    if (!(await this.whileOpen(confirmChecked)(checks, question))) return;
    const { zcs, zid } = this.args;
    const domains = selected.map(({ item }) => item);
    const answer = await sendWanted(this.whileOpen(submitDomainEntry), domains, async (wanted) => {
      // If the server doesn't reply, the selection is cleared. Otherwise the next tap on the button could send the same
      // domains again.
      const clearSelection = () => checks.list.selection.clear();
      const sending = this.whileOpen(submitDomainEntry)(wanted, zcs, zid);
      const reply = await reloadIfUnknown(sending, clearSelection);
      for (const check of selected) if (wanted.includes(check.item)) checks.remove(check);
      trackEvent('domain_out_put', {
        label: reply.code === 1 ? 'success' : 'fail',
        totalCount: wanted.length,
      });
      return reply;
    });
    if (await confirmOrToast(this, answerText(answer))) await this.open(domainEntryList);
  }
}

export default page(DomainEntryVerifyLogic, function DomainEntryVerifyPage({ logic }) {
  return (
    <CheckPage
      title={t('外部域名入库验证')}
      action={{ text: t('查看'), onTap: () => open(domainEntryList) }}
      of={logic.checks}
      onSubmit={(selected) => logic.submit(selected)}
      emptyText={t('请先勾选需要入库的域名！')}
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

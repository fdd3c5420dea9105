/*
 * Checks the domains for a transfer out, shows the fees and sends the selected ones. The way and
 * the registrar from the form are part of every check and of the final request, so both concern
 * the same transfer. After the fee is confirmed and the protection step has passed, the request is
 * sent and the page gives way to the result page.
 */
import { type RenewalCheck, renewalPrice } from '#/api/renewal';
import { checkTransferOut, sendTransfersOut } from '#/api/transfers/out';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { sendLines } from '#/services/send_lines';
import { action, type CheckedLine, Checks, watch } from '#/state';
import { CheckPage, confirmFee } from '#/ui';
import { operateResult } from '../portfolio/routes';
import type { RenewCheckParams } from '../renewal/params';
import { registrarAccountManage } from './routes';

type Check = CheckedLine<RenewalCheck>;

/** The server's result code for a domain if the user has no saved account at the new registrar. */
const NO_ACCOUNT = -99;

export class TransferOutCheckLogic extends PageLogic<RenewCheckParams> {
  /**
   * Compared below with the server's own names for the ways, so this text must not be translated.
   */
  private readonly way = this.args.fs ?? '';
  private readonly zcs = this.args.zcs ?? '';
  readonly checks = new Checks<RenewalCheck>({
    idempotentCall: sendTransfersOut,
    lines: this.args.domains,
    // The check depends on all three values. Another way or registrar can give another answer for
    // the same domain.
    check: (ym, options) => checkTransferOut.with(options)(this.way, ym, this.zcs),
    // The fast way always has a fee, so a reply without a fee means that the fee is unknown. With the other ways, it
    // means that the transfer is free.
    fee: (answer) => renewalPrice(answer) ?? (this.way === '快速转出' ? undefined : 0),
    needsFee: true,
    page: this,
  });

  override onOpen(): Promise<void> {
    // When no rows are left, there is nothing to submit, so the page closes itself.
    const closeWhenEmpty = (left: number) => {
      if (left === 0) this.close();
    };
    // Set up before the checks start, so that changes during the checks are noticed too. The
    // signal ends the watching when the page closes.
    watch(() => this.checks.list.rows.length, closeWhenEmpty, this.closeSignal);
    return this.checks.start();
  }

  @action async submit(selected: readonly Check[]): Promise<void> {
    if (!(await confirmFee(this.checks, t('转出')))) return;
    // Comes after the fee question and before the request. If it throws, nothing has been sent.
    await requireUnprotected(this);
    const { way, zcs } = this;
    const domains = selected.map(({ item }) => item);
    // All selected domains share the same way, reasons and registrar. The topic tells other parts
    // of the app that the user's domains have changed.
    const sent = await sendLines(
      this,
      domains,
      (all, options) => sendTransfersOut.with(options)(all, way, this.args.reasons ?? [], zcs),
      { idempotentCall: sendTransfersOut, changes: [myDomainsChanged] },
    );
    // Only a transfer to the original registrar gets the type "intoRegister". The fast way and all
    // others are shown as "rollout".
    this.replace(operateResult, { type: way === '转入原注册商' ? 'intoRegister' : 'rollout', ...sent });
  }
}

export default page(TransferOutCheckLogic, function TransferOutCheckPage({ logic }) {
  return (
    <CheckPage
      title={t('转出验证')}
      of={logic.checks}
      onSubmit={(selected) => logic.submit(selected)}
      emptyText={t('您还没有添加域名，请先添加域名！')}
      fee={t('转出费用：')}
      links={({ result }) => [
        result?.code === NO_ACCOUNT && { text: t('设置'), onTap: () => open(registrarAccountManage) },
      ]}
    />
  );
});

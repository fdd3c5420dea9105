/*
 * Checks the entered lines for a transfer in and lets the user select which ones to submit. The
 * checks start when the page opens. After the confirmation, the selected lines and their checked
 * prices go to the result page, which sends the actual request.
 */
import { renewalPrice } from '#/api/renewal';
import type { ServerAnswer } from '#/api/replies';
import { checkTransferIn, sendTransfersIn } from '#/api/transfers/in';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, type CheckedLine, Checks } from '#/state';
import { CheckPage, confirmChecked } from '#/ui';
import type { TransferInCheckParams } from './params';
import { transferInList, transferInResult } from './routes';

export class TransferInCheckLogic extends PageLogic<TransferInCheckParams> {
  readonly checks = new Checks<ServerAnswer>({
    idempotentCall: sendTransfersIn,
    lines: this.args.domains,
    check: (line, options) => checkTransferIn.with(options)(line),
    fee: renewalPrice,
    page: this,
  });

  override onOpen(): Promise<void> {
    return this.checks.start();
  }

  @action async submit(selected: readonly CheckedLine<ServerAnswer>[]): Promise<void> {
    const question = t('是否确定转入？[一旦提交转入，无法中途取消直至转入完毕！]');
    if (!(await this.whileOpen(confirmChecked)(this.checks, question))) return;
    // `ym` is the whole checked line, for example "abc.com|123456", because the result page still
    // needs the code. `yijia` comes from the answer to the check, so a selected line must already
    // have a result.
    const list = selected.map(({ item: ym, result }) => ({ ym, yijia: result!.yijia }));
    // Nothing has been sent yet at this point. The result page sends the list as soon as it opens.
    this.replace(transferInResult, { list, remark: this.args.remark });
  }
}

export default page(TransferInCheckLogic, function TransferInCheckPage({ logic }) {
  return (
    <CheckPage
      title={t('域名转入验证')}
      action={{ text: t('查看'), onTap: () => open(transferInList) }}
      of={logic.checks}
      onSubmit={(selected) => logic.submit(selected)}
      fee={t('入库费用：')}
    />
  );
});

import { renewalPrice } from '#/api/renewal';
import type { ServerAnswer } from '#/api/replies';
import { sendTransfersIn, checkTransferIn } from '#/api/transfers/in';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { action, type Checked, Checks } from '#/state';
import { askOfChecked, CheckPage, neededTotal } from '#/ui';
import type { TransferInCheckParams } from './params';
import { transferInList, transferInResult } from './routes';

export class TransferInCheckLogic extends PageLogic<TransferInCheckParams> {
  readonly checks = new Checks<ServerAnswer>({
    order: sendTransfersIn,
    lines: this.args.domains,
    ask: (line, manner) => checkTransferIn.with(manner)(line),
    fee: renewalPrice,
    until: this.closed,
  });

  override opened(): Promise<void> {
    return this.checks.start();
  }

  @action async submit(chosen: readonly Checked<ServerAnswer>[]): Promise<void> {
    neededTotal(this.checks);
    const question = t('是否确定转入？[一旦提交转入，无法中途取消直至转入完毕！]');
    if (!(await this.own(askOfChecked)(this.checks, question))) return;
    const list = chosen.map(({ item: ym, result }) => ({ ym, yijia: result!.yijia }));
    this.replace(transferInResult, { list, remark: this.args.remark });
  }
}

export default page(TransferInCheckLogic, function TransferInCheckPage({ logic }) {
  return (
    <CheckPage
      title={t('域名转入验证')}
      action={{ text: t('查看'), onTap: () => open(transferInList) }}
      of={logic.checks}
      onSubmit={(chosen) => logic.submit(chosen)}
      fee={t('入库费用：')}
    />
  );
});

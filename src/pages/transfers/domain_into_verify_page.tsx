import { price } from '#/api/renewal';
import type { RespBase } from '#/api/replies';
import { doDomainIntoVerify } from '#/api/transfers/in';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { action, type Checked, Checks } from '#/state';
import { ask, CheckPage } from '#/ui';
import type { DomainIntoVerifyParams } from './params';
import { domainIntoList, domainIntoResult } from './routes';

export class DomainIntoVerifyLogic extends PageLogic<DomainIntoVerifyParams> {
  readonly checks = new Checks<RespBase>({
    lines: this.args.domains,
    ask: (line, manner) => doDomainIntoVerify.with(manner)(line),
    fee: price,
    until: this.closed,
  });

  override opened(): Promise<void> {
    return this.checks.start();
  }

  @action async submit(chosen: readonly Checked<RespBase>[]): Promise<void> {
    if (!(await ask(t('是否确定转入？[一旦提交转入，无法中途取消直至转入完毕！]')))) return;
    const list = chosen.map(({ item: ym, result }) => ({ ym, yijia: result!.yijia }));
    this.replace(domainIntoResult, { list, remark: this.args.remark });
  }
}

export default page(DomainIntoVerifyLogic, function DomainIntoVerifyPage({ logic }) {
  return (
    <CheckPage
      title={t('域名转入验证')}
      action={{ text: t('查看'), onTap: () => open(domainIntoList) }}
      of={logic.checks}
      onSubmit={(chosen) => logic.submit(chosen)}
      fee={t('入库费用：')}
    />
  );
});

import { price, renewSubmit, renewVerify, type RespDomainOutRenewVerifyModel } from '#/api/renewal';
import { answersTo, isRecharge, localAnswer, type RespBase } from '#/api/replies';
import { getOperateProtect } from '#/api/security/protection';
import { flavor } from '#/base/settings';
import { hkString, t } from '#/base/texts';
import { NotifyMyDomainEvent } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, BatchRun, type Checked, Checks, each, isUnderWay } from '#/state';
import { agreesToFee, ask, CheckPage } from '#/ui';
import { recharge } from '../funds/routes';
import type { DomainOutOrRenewVerifyPageParams } from './params';
import { domainRenewResult } from './routes';

type Check = Checked<RespDomainOutRenewVerifyModel>;

const INTERFACES: Readonly<Record<string, string>> = { '': '自动', 1: '转国际接口', 2: '转国内接口' };

export class RenewCheckLogic extends PageLogic<DomainOutOrRenewVerifyPageParams> {
  readonly terms = {
    fzid: this.args.fzid ?? '',
    nian: String(this.args.nian ?? 0),
    jk: this.args.jk ?? '',
  };
  /** Those that are renewed here at once, through the interface that the check has named. They are in the same order. */
  private readonly direct = new BatchRun<{ readonly ym: string; readonly jk: string }, RespBase>({
    items: this.args.domains.map((ym) => ({ ym, jk: '' })),
    send: each(async ({ ym, jk }) => {
      const terms = { ...this.terms, fzid: this.terms.fzid || '-1', jk };
      return answersTo([ym], await renewSubmit([ym], terms))[0] ?? localAnswer(t('未知错误'));
    }),
    until: this.closed,
    report: () => NotifyMyDomainEvent.send(),
  });
  readonly checks = new Checks<RespDomainOutRenewVerifyModel>({
    lines: this.args.domains,
    ask: (ym, manner) => renewVerify.with(manner)(this.terms, ym),
    fee: price,
    selectable: (check) => this.renewed(check).state === 'unsent',
    until: this.closed,
  });

  override opened(): Promise<void> {
    return this.checks.start();
  }

  renewed({ id }: Pick<Check, 'id'>) {
    return this.direct.outcomes[id]!;
  }

  @action async renewAtOnce(check: Check): Promise<void> {
    if (!(await ask(t('是否确认续费？')))) return;
    const own = this.renewed(check);
    this.direct.edit(own, { ym: check.item, jk: check.result?.cs?.jk ?? '' });
    await this.direct.sendAgain(this.renewed(check));
  }

  @action async submit(chosen: readonly Check[]): Promise<void> {
    const premium = chosen.some(({ result }) => result?.yijia === '1');
    const warning = premium && t('您提交的续费域名中包含溢价域名，请仔细确认续费价格。');
    if (!(await agreesToFee(this.checks, t('续费'), warning || undefined))) return;
    await getOperateProtect();
    const list = chosen.map(({ item, result }) => {
      const { code, msg, qr, qian, yijia, cz, cs } = result!;
      return { code, msg, ym: item, qr, qian, yijia, cz, jk: cs?.jk ?? '' };
    });
    this.replace(domainRenewResult, { list, params: this.args });
  }
}

export default page(RenewCheckLogic, function RenewCheckPage({ logic }) {
  const { terms } = logic;
  /** The message, in which a sensitive name asks for another interface. */
  const needsOther = ({ result }: Check) => result?.code !== 1 && flavor() === 'koRvan' && !!result?.cs?.jk;
  return (
    <CheckPage
      title={t('续费验证')}
      of={logic.checks}
      onSubmit={(chosen) => logic.submit(chosen)}
      running={t('正在检测中')}
      fee={t('费用：')}
      note={() => t(INTERFACES[terms.jk] ?? terms.jk)}
      tag={({ result }) => result?.yijia === '1' && t('溢价域名')}
      says={(check) => {
        const own = logic.renewed(check);
        if (isUnderWay(own)) return { text: t('正在处理中') };
        if (own.state !== 'unsent')
          return {
            text: own.result ? hkString(own.result.msg) : (own.failure?.message ?? t('结果未知')),
            good: (own.result?.code ?? 0) >= 1,
          };
        return needsOther(check)
          ? { text: t('该域名包含敏感词，暂不支持转中国大陆注册商接口续费，请') }
          : undefined;
      }}
      links={(check) => {
        const own = logic.renewed(check);
        const answer = own.result ?? check.result;
        return [
          needsOther(check) &&
            own.state === 'unsent' && {
              text: `[${t('直接续费')}]`,
              onTap: () => logic.renewAtOnce(check),
            },
          answer && isRecharge(answer) && { text: `[${t('充值')}]`, onTap: () => open(recharge, {}) },
        ];
      }}
    />
  );
});

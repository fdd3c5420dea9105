import { checkRenewal, type RenewalCheck, renewalPrice, renewDomains } from '#/api/renewal';
import { matchAnswers, needsRecharge, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { action, BatchRun, type CheckedLine, Checks, isPending, type Outcome, state } from '#/state';
import { CheckPage, confirmFee, inTone, outcomeText, showConfirm } from '#/ui';
import { recharge } from '../funds/routes';
import type { RenewCheckParams } from './params';
import { renewResult } from './routes';

type Check = CheckedLine<RenewalCheck>;
type Renewal = BatchRun<string, ServerAnswer>;

const INTERFACES: Readonly<Record<string, string>> = { '': '自动', 1: '转国际接口', 2: '转国内接口' };

export class RenewCheckLogic extends PageLogic<RenewCheckParams> {
  readonly terms = {
    fzid: this.args.fzid ?? '',
    nian: String(this.args.nian ?? 0),
    jk: this.args.jk ?? '',
  };
  readonly checks = new Checks<RenewalCheck>({
    idempotentCall: renewDomains,
    lines: this.args.domains,
    check: (ym, options) => checkRenewal.with(options)(this.terms, ym),
    fee: renewalPrice,
    needsFee: true,
    page: this,
  });
  /**
   * The single domains that the user has renewed directly on this page. The key is the `id` of the domain's `Check`.
   */
  @state private accessor direct: ReadonlyMap<number, Renewal> = new Map();

  override onOpen(): Promise<void> {
    return this.checks.start();
  }

  /**
   * Returns the result for a domain that was renewed directly on this page. Undefined if no request was sent for the
   * domain.
   */
  renewed({ id }: Check): Outcome<string, ServerAnswer> | undefined {
    const renewal = this.direct.get(id);
    return renewal?.outcomes.find((outcome) => isPending(outcome) || !renewal.isUnsent);
  }

  /**
   * Renews a single domain directly on this page. The registry interface that the user has selected can't renew this
   * domain. So the request uses the interface that the reply to the check has named.
   */
  @action async renewAtOnce({ id, item, result }: Check): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('是否确认续费？')))) return;
    const { terms, args } = this;
    const renewal: Renewal = new BatchRun({
      items: [item],
      send: async (domains, options) =>
        matchAnswers(
          domains,
          await renewDomains.with(options)(domains, {
            ...terms,
            fzid: args.fzid ?? '-1',
            jk: result?.cs?.jk ?? '',
          }),
        ),
      idempotentCall: renewDomains,
      signal: this.closeSignal,
      changes: [myDomainsChanged],
    });
    this.direct = new Map([...this.direct, [id, renewal]]);
    await renewal.send();
  }

  @action async submit(selected: readonly Check[]): Promise<void> {
    const list = selected.map(({ item: ym, result }) => ({ ym, yijia: result!.yijia, qr: result!.qr }));
    const isDear = list.some(({ yijia }) => yijia === '1');
    const warning = isDear ? t('您提交的续费域名中包含溢价域名，请仔细确认续费价格。') : undefined;
    if (!(await confirmFee(this.checks, t('续费'), warning))) return;
    await requireUnprotected(this);
    this.replace(renewResult, { list, terms: this.terms });
  }
}

export default page(RenewCheckLogic, function RenewCheckPage({ logic }) {
  const { terms } = logic;
  /**
   * Whether the selected registry interface can't renew the domain, because the domain contains a sensitive word. The
   * reply then names another interface.
   */
  const needsOther = ({ result }: Check) =>
    result?.code !== 1 && currentBrand() === 'korvan' && !!result?.cs?.jk;
  return (
    <CheckPage
      title={t('续费验证')}
      of={logic.checks}
      onSubmit={(selected) => logic.submit(selected)}
      running={t('正在检测中')}
      fee={t('费用：')}
      note={() => t(INTERFACES[terms.jk] ?? terms.jk)}
      tag={({ result }) => result?.yijia === '1' && t('溢价域名')}
      message={(check) => {
        const renewal = logic.renewed(check);
        if (renewal) return endOf(renewal);
        return needsOther(check)
          ? { text: t('该域名包含敏感词，暂不支持转中国大陆注册商接口续费，请') }
          : undefined;
      }}
      links={(check) => {
        const renewal = logic.renewed(check);
        const answer = renewal ? renewal.result : check.result;
        return [
          !renewal &&
            needsOther(check) && { text: `[${t('直接续费')}]`, onTap: () => logic.renewAtOnce(check) },
          answer && needsRecharge(answer) && { text: `[${t('充值')}]`, onTap: () => open(recharge, {}) },
        ];
      }}
    />
  );
});

function endOf(renewal: Outcome<string, ServerAnswer>): { readonly text: string; readonly good?: boolean } {
  if (isPending(renewal)) return { text: inTone('warning', t('正在处理中')) };
  const text = outcomeText(renewal);
  if (renewal.state === 'unknown') return { text: inTone('warning-text', text) };
  return { text, good: !!renewal.result && renewal.result.code >= 1 };
}

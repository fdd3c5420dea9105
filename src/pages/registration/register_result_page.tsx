import { doRegDomain } from '#/api/registration';
import { isConfirmBuy, type RespBase } from '#/api/replies';
import { toCompareKey } from '#/base/domain_names';
import { t } from '#/base/texts';
import { accountLeft, NotifyDomainRegResultEvent, NotifyMyDomainEvent } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { registerCart } from '#/services/registration_cart';
import { BatchRun, each, type Outcome } from '#/state';
import { Button, OutcomeCard, ResultPage } from '#/ui';
import type { DomainRegisterParams } from './params';

/** What is on its way, also from a page that was left: a name that is sent again meanwhile shares the answer. */
const underWay = new Map<string, Promise<RespBase>>();
accountLeft.follow(() => underWay.clear());

function registerOnce(ym: string, send: () => Promise<RespBase>): Promise<RespBase> {
  const name = toCompareKey(ym);
  const answer = underWay.get(name) ?? send().finally(() => underWay.delete(name));
  underWay.set(name, answer);
  return answer;
}

export class DomainRegisterResultLogic extends PageLogic<DomainRegisterParams> {
  readonly run = new BatchRun<string, RespBase>({
    items: this.args.domains,
    send: each((ym, asked) => {
      const { fzid, useYhq } = this.args;
      // Only the button that names the price agrees to it.
      const agreed = asked && isConfirmBuy(asked) ? { qr: asked.qr } : {};
      return registerOnce(ym, () => doRegDomain(fzid, useYhq, ym, agreed));
    }),
    stopAtFailure: 'request',
    until: this.closed,
    report: ({ answered, succeeded }) => {
      void registerCart().registered(...succeeded.map(({ item }) => item));
      NotifyDomainRegResultEvent.send(
        answered.map(({ item, result }) => ({ ym: item, code: result!.code, msg: result!.msg })),
      );
      if (succeeded.length > 0) NotifyMyDomainEvent.send();
    },
  });

  /** What can go again without a question: not what costs more than usual. */
  get again(): readonly Outcome<string, RespBase>[] {
    return this.run.unsettled.filter(({ result }) => !result || !isConfirmBuy(result));
  }

  override opened(): Promise<void> {
    return this.run.send();
  }
}

/** Registers names, one after another. */
export default page(DomainRegisterResultLogic, function DomainRegisterResultPage({ logic }) {
  const { run, again } = logic;
  return (
    <ResultPage
      title={t('域名注册结果')}
      of={run}
      row={(outcome, taps) => <OutcomeCard of={outcome} domain={outcome.item} {...taps} />}
      bottom={
        again.length > 0 && (
          <Button wide onTap={() => run.sendAgain(...again)}>
            {t('批量重试')}
          </Button>
        )
      }
    />
  );
});

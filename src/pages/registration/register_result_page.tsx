import { registerDomain } from '#/api/registration';
import { asksToConfirm, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { isPriceKnown } from '#/base/money';
import { myDomainsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, perItem } from '#/state';
import { Amount, OutcomeCard, ResultPage } from '#/ui';
import type { RegisterResultParams } from './params';
import { registerCart } from './registration_cart';

export class RegisterResultLogic extends PageLogic<RegisterResultParams> {
  readonly run = new BatchRun<string, ServerAnswer>({
    items: this.args.domains,
    send: perItem((ym, options, asked) => {
      const { fzid, couponKind } = this.args;
      // `agreed` says that the user accepts a higher price. It is only sent if the last reply has asked for this price.
      // In this case, the user has tapped "确认购买" for this name.
      const agreed = asked && asksToConfirm(asked) ? { qr: asked.qr } : {};
      return registerDomain.with(options)(fzid, couponKind, ym, agreed);
    }),
    stopAtFailure: 'connection',
    idempotentCall: registerDomain,
    signal: this.closeSignal,
    onFinished: ({ succeeded }) => void registerCart().registered(...succeeded.map(({ item }) => item)),
    changes: [myDomainsChanged],
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/** The price that the user has to confirm. Shows nothing if there is none. */
const priceToConfirm = (answer: ServerAnswer | undefined) =>
  answer &&
  asksToConfirm(answer) &&
  isPriceKnown(answer.qr) && (
    <>
      {t('首年价格')}：<Amount value={answer.qr} />
    </>
  );

/** Registers names, one after another. */
export default page(RegisterResultLogic, function RegisterResultPage({ logic }) {
  return (
    <ResultPage
      title={t('域名注册结果')}
      of={logic.run}
      row={(outcome, handlers) => (
        <OutcomeCard
          of={outcome}
          domain={outcome.item}
          about={priceToConfirm(outcome.result)}
          {...handlers}
        />
      )}
    />
  );
});

import { canBeAnswered, canBePaid, hasReason, payOffer, timeToPay, withdrawOffer } from '#/api/offers';
import { asksToConfirm, needsRecharge, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { amountText, isAtLeast, parseAmount } from '#/base/money';
import { myDomainsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, reloadIfUnknown, withConfirmation } from '#/state';
import {
  answerText,
  confirmAndSend,
  copyToClipboard,
  escapeHtml,
  HelpButton,
  requirePrice,
  showActionSheet,
  showAlert,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';
import { recharge } from '../funds/routes';
import { buyDomains, listingDetail } from '../market/routes';
import { buyerRules } from './buyer_rules';
import { named, type Offer, OfferCard, offerList, OfferListPage } from './offer_list';
import { payOffersConfirm } from './routes';

/**
 * Refusals with this code or a lower code concern the account, not the payment. Their message is shown as a toast
 * instead of a dialog.
 */
const OF_THE_ACCOUNT = -100;

const payableOffers = (offers: readonly Offer[]): readonly Offer[] =>
  offers.filter((offer) => canBePaid(offer) && offer.ymid !== '');

export class OffersMadeLogic extends PageLogic {
  readonly offers = offerList('sent');

  @action async cancel({ id }: Offer): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('确定要取消吗？'),
      () => this.whileOpen(withdrawOffer)(id),
      this.offers,
    );
  }

  @action async pay(offer: Offer): Promise<void> {
    requirePrice(offer.qian);
    if (!(await this.whileOpen(showConfirm)(`${t('确定要支付吗？')}<br>${named('sent', offer)}`))) return;
    const pay = this.whileOpen(payOffer.with({ loading: '' }));
    const answer = await withConfirmation<ServerAnswer>(
      (asked) => reloadIfUnknown(pay(offer.id, asked?.ty), () => this.offers.refresh()),
      (asked) =>
        asked.code < 1 && asksToConfirm(asked) && !this.closeSignal.aborted
          ? this.whileOpen(showConfirm)(answerText(asked))
          : undefined,
    );
    if (needsRecharge(answer) && !this.closeSignal.aborted) return this.offerRecharge(answer);
    if (answer.code < 1)
      return answer.code > OF_THE_ACCOUNT ? showAlert(answerText(answer)) : showAnswer(answer);
    showAnswer(answer);
    myDomainsChanged.publish();
    await this.offers.refresh();
  }

  private async offerRecharge({ msg }: ServerAnswer): Promise<void> {
    const question = answerText({ msg }, t('您的余额不足，请充值再继续操作，是否充值？'));
    if (await this.whileOpen(showConfirm)(question, { ok: t('充值') })) void this.open(recharge, {});
  }

  /** Shows why the seller has refused the offer, and lets the user make a new one. */
  @action async showReason({ ymid, mj_yxqian }: Offer): Promise<void> {
    const reason = isAtLeast(parseAmount(mj_yxqian), 0.01)
      ? t('卖家最低考虑{price}元的报价，您若接受请重新提交报价！', {
          price: escapeHtml(amountText(mj_yxqian)),
        })
      : t('卖家拒绝了您的报价，您可以考虑提高报价再次提交！');
    if (await this.whileOpen(showConfirm)(reason, { ok: t('重新砍价') }))
      await this.open(listingDetail, { data: ymid, kanjia: '1', kjqian: mj_yxqian });
  }

  @action async chooseOperation(selected: readonly Offer[]): Promise<void> {
    const names = selected.map(({ ym }) => ym);
    const operation = await this.whileOpen(showActionSheet)({
      批量复制域名: () => copyToClipboard(names.join('\n')),
      重新砍价: () => this.open(buyDomains, { list: names, key: 'ym', mode: 'bargain' }),
      批量支付: () => {
        const list = payableOffers(selected);
        return list.length > 0
          ? this.open(payOffersConfirm, { list })
          : toast(t('所选订单中没有可以支付的砍价订单'));
      },
    });
    await operation?.();
  }
}

export default page(OffersMadeLogic, function OffersMadePage({ logic }) {
  const { offers } = logic;
  return (
    <OfferListPage
      side="sent"
      of={offers}
      onRules={showRules}
      onBatch={(selected) => logic.chooseOperation(selected)}
      row={(offer) => (
        <OfferCard
          side="sent"
          of={offers}
          offer={offer}
          more={
            hasReason(offer) && (
              <HelpButton tone="link" label={t('拒绝原因')} onTap={() => logic.showReason(offer)} />
            )
          }
          actions={[
            canBeAnswered(offer) && { text: t('取消'), onTap: () => logic.cancel(offer) },
            canBePaid(offer) && {
              text: t('支付') + timeToPay(offer),
              onTap: () => logic.pay(offer),
              primary: true,
            },
          ]}
        />
      )}
    />
  );
});

const showRules = () =>
  showAlert(
    buyerRules(
      t('1、发起砍价，系统将自动冻结报价金额的10%作为保证金。'),
      `2、${t('提交后，系统将把您提交的报价金额通知给卖家，如卖家超48小时未处理，系统将默认拒绝。')}`,
      t('4、卖家同意后，余额充足则直接成交，不足需 72 小时内付清，逾期违约且保证金不退。'),
    ),
    { ok: t('好的，我已知晓') },
  );

import { answerOffer, canBeAnswered, checkOffersAnswerable } from '#/api/offers';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action } from '#/state';
import {
  Button,
  escapeHtml,
  Icon,
  inTone,
  requirePrice,
  Row,
  sendAndReload,
  showActionSheet,
  showAlert,
} from '#/ui';
import { icKanjiaSetting } from '#/ui/pictures';
import { batchExport } from '../portfolio/routes';
import { agreesToSell } from './agree_to_sell';
import { askRefusal } from './ask_refusal';
import { type Offer, OfferCard, offerList, OfferListPage } from './offer_list';
import { agreeToOffers, offerSettings, refuseOffers } from './routes';

export class OffersReceivedLogic extends PageLogic {
  readonly offers = offerList('received');

  @action async agree(offer: Offer): Promise<void> {
    await this.check();
    requirePrice(offer.wtqian);
    const amount = (text: string) => inTone('error', escapeHtml(`¥${amountText(text)}`));
    const question = t('域名 {name}，原售价{price}，将以 {offer} 元出售，确认吗？', {
      name: escapeHtml(toDisplayDomain(offer.ym)),
      price: amount(offer.wtqian2),
      offer: amount(offer.wtqian),
    });
    if (await this.whileOpen(agreesToSell)(t('温馨提示'), question))
      await this.answer(offer, { tongyi: '1' });
  }

  @action async refuse(offer: Offer): Promise<void> {
    await this.check();
    const yxqian = await this.whileOpen(askRefusal)(offer);
    if (yxqian !== undefined) await this.answer(offer, { yxqian });
  }

  private check(): Promise<unknown> {
    return this.whileOpen(checkOffersAnswerable)();
  }

  private async answer({ id }: Offer, answer: Parameters<typeof answerOffer>[1]): Promise<void> {
    await sendAndReload(this.whileOpen(answerOffer)(id, answer), () => {
      if ('tongyi' in answer) myDomainsChanged.publish();
      return this.offers.refresh();
    });
  }

  @action async chooseOperation(list: readonly Offer[]): Promise<void> {
    const names = list.map(({ ym }) => ym);
    const operation = await this.whileOpen(showActionSheet)({
      批量同意: () => this.open(agreeToOffers, { list }),
      批量拒绝: () => this.open(refuseOffers, { list }),
      批量导出: () => this.open(batchExport, names),
    });
    await operation?.();
  }
}

export default page(OffersReceivedLogic, function OffersReceivedPage({ logic }) {
  const { offers } = logic;
  return (
    <OfferListPage
      side="received"
      of={offers}
      end={
        <Button variant="bare" onTap={() => open(offerSettings)}>
          <Row gap={4}>
            <Icon of={icKanjiaSetting} size={20} />
            {t('砍价设置')}
          </Row>
        </Button>
      }
      onRules={showRules}
      onBatch={(selected) => logic.chooseOperation(selected)}
      row={(offer) => (
        <OfferCard
          side="received"
          of={offers}
          offer={offer}
          actions={
            canBeAnswered(offer)
              ? [
                  { text: t('拒绝'), onTap: () => logic.refuse(offer) },
                  { text: t('同意'), onTap: () => logic.agree(offer), primary: true },
                ]
              : []
          }
        />
      )}
    />
  );
});

const showRules = () =>
  showAlert(
    [
      `1、${t('当您收到砍价请求后，')}${inTone('error', t('请务必在48小时内完成处理。若超时未处理，系统将自动拒绝该砍价。'))}`,
      t(
        '2、当您收到砍价请求后，如您对相关域名进行任何改动，包括但不限于修改价格、下架等操作。系统将自动拒绝该砍价。',
      ),
      inTone(
        'error',
        t(
          '3、若您同意买家砍价，系统将自动修改价格且仅支持该买家购买。买家需在72小时内完成付款，若逾期未付款，则视为违约。',
        ),
      ),
      inTone('error', t('4、如买家出现违约情况，域名将自动恢复至原价，同时您将获得报价金额的5％作为补偿。')),
      `${t('5、您可设置能接受的砍价比例、价格。请')}<a href="setting">${t('点此设置')}</a>`,
    ].join('<br>'),
    { ok: t('好的，我已知晓'), closesOnLink: true, onLink: () => open(offerSettings) },
  );

import { useState } from 'preact/hooks';
import { checkOffersAnswerable } from '#/api/offers';
import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, RowValidator } from '#/state';
import {
  AmountInput,
  Card,
  Field,
  FormRow,
  FormSheet,
  List,
  ListHeader,
  Page,
  Row,
  showAlert,
  showConfirm,
  showSheet,
} from '#/ui';
import { canSetExpectedPrice, expectedPriceAt, validateExpectedPrice } from './expected_price';
import { ChosenOfferCard } from './offer_list';
import type { ReceivedOffersParams, RefusedOffer } from './params';
import { answerOffersResult } from './routes';

/** The expected price for several offers: the same amount for all, or a fraction of each asking price. */
interface BatchSetting {
  readonly isRatio: boolean;
  readonly value: string;
}

export class RefuseOffersLogic extends PageLogic<ReceivedOffersParams> {
  readonly offers = new PagedList<RefusedOffer>({ rows: this.args.list, key: ({ id }) => id });
  readonly rules = new RowValidator(this.offers, {
    price: (offer) => validateExpectedPrice(offer.expectedPrice, offer),
  });

  override onOpen(): void {
    this.offers.selection.toggleAll();
  }

  updateExpectedPrice({ id }: RefusedOffer, expectedPrice: string): void {
    this.offers.patch(id, { expectedPrice });
  }
  step(offer: RefusedOffer, more: boolean): void {
    const price = (parseAmount(offer.expectedPrice ?? '') ?? 0) + (more ? 1 : -1);
    this.updateExpectedPrice(offer, price > 0 ? String(price) : '');
  }

  @action async setAll(): Promise<void> {
    const setting = await this.whileOpen(askBatchSetting)();
    if (setting) this.applyBatchSetting(setting);
  }

  /** Sets the expected price of all selected offers that can have one. */
  applyBatchSetting({ isRatio, value }: BatchSetting): void {
    for (const offer of this.offers.selection.selected.filter(canSetExpectedPrice))
      this.updateExpectedPrice(offer, isRatio ? expectedPriceAt(value, offer) : value);
  }

  @action async submit(): Promise<void> {
    const list = this.offers.selection.selected;
    const wrong = this.rules.validate(list);
    if (wrong) return showAlert(wrong, { align: 'start' });
    await this.whileOpen(checkOffersAnswerable)();
    if (
      await this.whileOpen(showConfirm)(t('您确定要全部拒绝以上域名的买家报价吗？'), { title: t('温馨提示') })
    )
      this.replace(answerOffersResult, { isAgree: false, list });
  }
}

/** Lets the seller choose which offers to refuse, and set an expected price for each. */
export default page(RefuseOffersLogic, function RefuseOffersPage({ logic }) {
  const { offers } = logic;
  return (
    <Page title={t('批量拒绝')} action={{ text: t('批量设置'), onTap: () => logic.setAll() }}>
      <ListHeader of={offers}>{t('操作')}</ListHeader>
      <List
        of={offers}
        row={(offer) => (
          <ChosenOfferCard side="received" of={offers} offer={offer}>
            <Row justify="end">
              <AmountInput
                value={offer.expectedPrice ?? ''}
                onInput={(text) => logic.updateExpectedPrice(offer, text)}
                onStep={(more) => logic.step(offer, more)}
                maxLength={8}
                placeholder={t('请输入预期价格')}
                disabled={!canSetExpectedPrice(offer)}
                error={logic.rules.isWrong('price', offer)}
              />
            </Row>
          </ChosenOfferCard>
        )}
        batch={{ text: t('提交'), onTap: () => logic.submit() }}
      />
    </Page>
  );
});

const askBatchSetting = (): Promise<BatchSetting | undefined> =>
  showSheet<BatchSetting>(t('批量设置预期价格'), (close) => <BatchExpectedPrice close={close} />, {
    height: 'content',
    ground: true,
  });

function BatchExpectedPrice({ close }: { readonly close: (setting: BatchSetting) => void }) {
  const [isRatio, setRatio] = useState(false);
  const [value, setValue] = useState('');
  const turn = () => {
    setRatio(!isRatio);
    setValue('');
  };
  return (
    <FormSheet submit={{ text: t('确认'), onTap: () => close({ isRatio, value }) }}>
      <Card>
        <FormRow label={t('设置预期价格')} onTap={turn}>
          {isRatio ? t('按原售价比例') : t('按统一价格')}
        </FormRow>
        <FormRow label={isRatio ? t('比例') : t('价格')}>
          <Field
            variant="bare"
            align="end"
            kind={isRatio ? 'exactPercent' : 'yuan'}
            maxLength={8}
            value={value}
            onInput={setValue}
            placeholder={isRatio ? t('请输入可接受的最低比例') : t('请输入可接受的最低价格')}
            after={isRatio ? '%' : t('元')}
          />
        </FormRow>
      </Card>
    </FormSheet>
  );
}

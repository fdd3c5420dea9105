/*
 * Shows a sheet in which the seller confirms a refusal and can name a price that would be
 * acceptable. The price is either typed or worked out from a discount, and both ways end in the
 * one value `price`, which is checked and passed to `close`. Sending the refusal is left to the
 * caller.
 */
import { useState } from 'preact/hooks';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { Amount, Card, ChoiceRow, Field, FormRow, FormSheet, showAlert, showSheet, Tip } from '#/ui';
import { canSetExpectedPrice, expectedPriceAt, inTenths, validateExpectedPrice } from './expected_price';
import type { Offer } from './offer_list';

/** The ways to enter the expected price: as an amount, or as a fraction of the asking price. */
const ExpectedPriceWay = { finalPrice: '按照最终价格', discountsPrice: '按照原售价比例' } as const;
/**
 * The type has the same name as the object and is made from its keys, so a new way has to be added
 * only there.
 */
type ExpectedPriceWay = keyof typeof ExpectedPriceWay;

/**
 * Asks the seller to confirm a refusal, with an optional expected price. Returns this price, or an empty text if the
 * seller enters no price. Returns undefined if the seller closes the dialog.
 */
export const askRefusal = (offer: Offer): Promise<string | undefined> =>
  showSheet<string>(
    t('拒绝[{name}]的砍价', { name: toDisplayDomain(offer.ym) }),
    (close) => <RefusalFields offer={offer} close={close} />,
    { height: 'content', ground: true },
  );

interface RefusalFieldsProps {
  readonly offer: Offer;
  /**
   * Ends the sheet with a price. An empty text is a valid answer and means a refusal without a
   * price, so callers must not treat it like undefined.
   */
  readonly close: (expectedPrice: string) => void;
}

function RefusalFields({ offer, close }: RefusalFieldsProps) {
  const [mode, setMode] = useState<ExpectedPriceWay>('finalPrice');
  const [typed, setTyped] = useState('');
  // Kept apart from `typed`, so the discount is still there when the seller switches to the other
  // way and back. The field passes it through `inTenths` when the seller leaves it.
  const [discount, setDiscount] = useState('');
  const isDiscount = mode === 'discountsPrice';
  // The price is worked out on each render and not stored, so it can't differ from the discount.
  // In this mode the price field is disabled and only shows the result. If the offer allows no
  // expected price, the fields are hidden and this stays empty.
  const price = isDiscount ? expectedPriceAt(discount, offer) : typed;

  const refuse = () => {
    // A text from the validation means that the price is wrong. The alert is then shown and the
    // sheet stays open with the seller's input. Only a price without an objection closes it.
    const wrong = validateExpectedPrice(price, offer);
    return wrong ? showAlert(wrong) : close(price);
  };
  return (
    <FormSheet submit={{ text: t('确认拒绝'), onTap: refuse }}>
      <Tip kind="hint" persistent>
        {t('如您填写了预期价格，平台会向买家发送您的预期价格。')}
      </Tip>
      <Card>
        <FormRow label={t('买家报价')}>
          <Amount value={offer.wtqian} tone="error" />
        </FormRow>
        <FormRow label={t('您的售价')}>
          <Amount value={offer.wtqian2} tone="error" />
        </FormRow>
      </Card>
      {canSetExpectedPrice(offer) && (
        <Card>
          <ChoiceRow
            label={t('设置预期价格')}
            choices={Object.entries(ExpectedPriceWay).map(([value, text]) => ({
              value: value as ExpectedPriceWay,
              text,
            }))}
            value={mode}
            onChoose={(chosen) => {
              // Carries the shown price over before the way changes. If a discount has given 80,
              // the seller finds 80 in the field and can edit it; without this step, an older
              // typed price would come back. In the other direction `price` already equals
              // `typed`, so nothing changes.
              setTyped(price);
              setMode(chosen);
            }}
          />
          {isDiscount && (
            <FormRow label={t('折扣')}>
              <Field
                variant="bare"
                align="end"
                kind="exactPercent"
                maxLength={3}
                value={discount}
                onInput={setDiscount}
                onBlur={() => setDiscount(inTenths(discount))}
                placeholder={t('请输入折扣')}
              />
            </FormRow>
          )}
          <FormRow label={t('最低价格')}>
            <Field
              variant="bare"
              align="end"
              kind="yuan"
              disabled={isDiscount}
              value={price}
              onInput={setTyped}
              placeholder={isDiscount ? t('最低价格') : t('请输入可接受的最低价格(可选)')}
            />
          </FormRow>
        </Card>
      )}
    </FormSheet>
  );
}

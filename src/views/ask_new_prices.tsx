import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { ListingPriceKind } from '#/base/listing_price';
import { parseAmount } from '#/base/money';
import { Card, ChoiceRow, Field, FormRow, FormSheet, showSheet, toast } from '#/ui';

interface NewPrices {
  readonly type: ListingPriceKind;
  /** The amount: yuan or percent, depending on `type`. */
  readonly value: number;
}

interface Question {
  /** The ways to change the prices, of which the user selects one. */
  readonly types: readonly ListingPriceKind[];
  /** The toast if the user saves without a valid amount. */
  readonly none: string;
}

/** Asks how to change the prices of several domains. Resolves to undefined if the user closes the sheet. */
export const askNewPrices = (question: Question): Promise<NewPrices | undefined> =>
  showSheet<NewPrices>(t('批量修改价格'), (close) => <NewPricesForm {...question} close={close} />, {
    height: 'content',
    ground: true,
  });

const IN_PERCENT: readonly ListingPriceKind[] = ['rateAdd', 'rateDown', 'sameRate', 'costRateAdd'];

interface FormProps extends Question {
  readonly close: (prices: NewPrices) => void;
}

function NewPricesForm({ types, none, close }: FormProps) {
  const [type, setType] = useState<ListingPriceKind>('samePrice');
  const [value, setValue] = useState('');
  const isPercent = IN_PERCENT.includes(type);
  const save = () => {
    const amount = parseAmount(value);
    return amount === undefined ? toast(none) : close({ type, value: amount });
  };
  return (
    <FormSheet submit={{ text: t('保存'), onTap: save }}>
      <Card>
        <ChoiceRow
          label={t('修改类型')}
          choices={types.map((each) => ({ value: each, text: ListingPriceKind[each] }))}
          value={type}
          onChoose={setType}
        />
        <FormRow label={t(ListingPriceKind[type].slice(1))}>
          <Field
            variant="bare"
            align="end"
            kind={isPercent ? 'exactPercent' : 'amount'}
            value={value}
            onInput={setValue}
            placeholder={t('计算后价格取整')}
            after={isPercent ? '%' : t('元')}
          />
        </FormRow>
      </Card>
    </FormSheet>
  );
}

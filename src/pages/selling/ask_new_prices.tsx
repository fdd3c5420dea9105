import { useState } from 'preact/hooks';
import { FixedPricePriceType } from '#/base/listing_price';
import { decimalOf } from '#/base/money';
import { t } from '#/base/texts';
import { Card, ChoiceRow, Field, FormRow, FormSheet, showSheet, toast } from '#/ui';

interface NewPrices {
  readonly type: FixedPricePriceType;
  /** Yuan, or percent. */
  readonly value: number;
}

interface Question {
  /** Without it nobody can tell what buyers will pay. */
  readonly knowsFee: boolean;
}

/** Asks by which rule the prices of many listings shall change; nothing when that is left. */
export const askNewPrices = (question: Question): Promise<NewPrices | undefined> =>
  showSheet<NewPrices>(t('批量修改价格'), (close) => <NewPricesForm {...question} close={close} />, {
    height: 'content',
    ground: true,
  });

const IN_PERCENT: readonly FixedPricePriceType[] = ['rateAdd', 'rateDown', 'sameRate', 'costRateAdd'];

interface FormProps extends Question {
  readonly close: (prices: NewPrices) => void;
}

function NewPricesForm({ knowsFee, close }: FormProps) {
  const [type, setType] = useState<FixedPricePriceType>('samePrice');
  const [value, setValue] = useState('');
  const types = (Object.keys(FixedPricePriceType) as FixedPricePriceType[]).filter(
    (each) => each !== 'buyPrice' || knowsFee,
  );
  const save = () =>
    /\d/.test(value) ? close({ type, value: decimalOf(value) }) : toast(t('请输入正确的价格'));
  return (
    <FormSheet submit={{ text: t('保存'), onTap: save }}>
      <Card>
        <ChoiceRow
          name={t('修改类型')}
          choices={types.map((each) => ({ value: each, label: t(FixedPricePriceType[each]) }))}
          value={type}
          onChoose={setType}
        />
        <FormRow name={t(FixedPricePriceType[type].slice(1))}>
          <Field
            look="bare"
            align="end"
            kind="amount"
            value={value}
            onInput={setValue}
            hint={t('计算后价格取整')}
            after={IN_PERCENT.includes(type) ? '%' : t('元')}
          />
        </FormRow>
      </Card>
    </FormSheet>
  );
}

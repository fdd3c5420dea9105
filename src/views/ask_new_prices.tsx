import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { ListingPriceKind } from '#/base/listing_price';
import { parseDecimal } from '#/base/money';
import { Card, ChoiceRow, Field, FormRow, FormSheet, showSheet, toast } from '#/ui';

interface NewPrices {
  readonly type: ListingPriceKind;
  /** Yuan, or percent. */
  readonly value: number;
}

interface Question {
  /** The rules to choose from. */
  readonly types: readonly ListingPriceKind[];
  /** Said while no amount is typed. */
  readonly none: string;
}

/** Asks by which rule the prices of many domains shall change; nothing when that is left. */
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
  const save = () =>
    /^\d+(\.\d+)?$/.test(value) ? close({ type, value: parseDecimal(value) }) : toast(none);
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
            kind="amount"
            value={value}
            onInput={setValue}
            placeholder={t('计算后价格取整')}
            after={IN_PERCENT.includes(type) ? '%' : t('元')}
          />
        </FormRow>
      </Card>
    </FormSheet>
  );
}

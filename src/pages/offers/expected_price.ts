import type { Offer } from '#/api/offers';
import { t } from '#/base/i18n';
import { parseAmount, percentOf } from '#/base/money';

// Who refuses an offer may name a price that would do: whole yuan, more than was offered and less than was asked.

type Amounts = Pick<Offer, 'wtqian' | 'wtqian2'>;

const wholeYuan = (text: string): number => Math.floor(parseAmount(text));
const bounds = ({ wtqian, wtqian2 }: Amounts) => [wholeYuan(wtqian) + 1, wholeYuan(wtqian2) - 1] as const;

/** There is an amount between the two. */
export function canSetExpectedPrice(offer: Amounts): boolean {
  const [least, most] = bounds(offer);
  return least <= most;
}

/** Says what is wrong with it. None at all is right too, and 0 is none. */
export function validateExpectedPrice(expected = '', offer: Amounts): string | undefined {
  const [least, most] = bounds(offer);
  const price = wholeYuan(expected);
  if (price === 0 || least > most || (price >= least && price <= most)) return undefined;
  return least === most
    ? t('预期价格仅支持填写 {least}元!', { least })
    : t('预期价格请填写在 {least}-{most} 之间的金额!', { least, most });
}

/** A part of the price, typed in tenths or, from 10 on, in percent: "8", "80" and "8.5", "85". None for nothing. */
export function expectedPriceAt(ratio: string, { wtqian2 }: Amounts): string {
  const percent = Number(ratio) < 10 ? Number(ratio) * 10 : Number(ratio);
  const price = wholeYuan(wtqian2);
  return percent > 0 && price >= 1 ? String(percentOf(price, percent, Math.floor)) : '';
}

/** How a discount stands once its field is left: "85" is 8.5 tenths. The whole price stays as it is, and is refused. */
export function inTenths(discount: string): string {
  const typed = Number(discount);
  const tenths = typed < 10 || typed >= 100 ? typed : typed / 10;
  return tenths > 0 ? String(tenths) : '';
}

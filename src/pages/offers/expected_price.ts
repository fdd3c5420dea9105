import type { Offer } from '#/api/offers';
import { t } from '#/base/i18n';
import { amountText, parseAmount, percentOf } from '#/base/money';

// A seller who refuses an offer can tell the buyer an expected price. It must be in whole yuan, higher than the offer
// and lower than the asking price.

type Amounts = Pick<Offer, 'wtqian' | 'wtqian2'>;

/** Returns NaN for an unknown amount, so that every comparison with it is false. */
const wholeYuan = (text: string): number => Math.floor(parseAmount(text) ?? NaN);
const bounds = ({ wtqian, wtqian2 }: Amounts) => [wholeYuan(wtqian) + 1, wholeYuan(wtqian2) - 1] as const;

/** Whether there is a possible price between the offer and the asking price. False if one of them is unknown. */
export function canSetExpectedPrice(offer: Amounts): boolean {
  const [least, most] = bounds(offer);
  return least <= most;
}

/**
 * Returns the error message for an expected price. Returns undefined if the price is valid.
 * The expected price is optional, so an empty text and "0" are valid. If `canSetExpectedPrice` returns false, every
 * text is valid, because the user can't enter a price.
 */
export function validateExpectedPrice(expected = '', offer: Amounts): string | undefined {
  const [least, most] = bounds(offer);
  const price = wholeYuan(expected);
  if (!price || !canSetExpectedPrice(offer) || (price >= least && price <= most)) return undefined;
  return least === most
    ? t('预期价格仅支持填写 {least}元!', { least: amountText(least) })
    : t('预期价格请填写在 {least}-{most} 之间的金额!', {
        least: amountText(least),
        most: amountText(most),
      });
}

/**
 * Returns the expected price for a discount, or an empty text if there is no discount. The user can type the discount
 * in tenths of the asking price or in percent. Numbers from 10 on are percentages: "80" means the same as "8", and "85"
 * the same as "8.5".
 */
export function expectedPriceAt(ratio: string, { wtqian2 }: Amounts): string {
  const percent = Number(ratio) < 10 ? Number(ratio) * 10 : Number(ratio);
  const price = wholeYuan(wtqian2);
  return percent > 0 && price >= 1 ? String(percentOf(price, percent, Math.floor)) : '';
}

/**
 * Converts a discount to tenths when the user leaves the field: "85" becomes "8.5". Values of 100 or more don't change,
 * and `validateExpectedPrice` rejects them.
 */
export function inTenths(discount: string): string {
  const typed = Number(discount);
  const tenths = typed < 10 || typed >= 100 ? typed : typed / 10;
  return tenths > 0 ? String(tenths) : '';
}

import { canEnjoyBalanceSubsidy, type SettlementOrder } from '#/api/settlement/settlement';
import { parseAmount, parseDecimal, percentOf, sum } from '#/base/money';

type Order = Pick<SettlementOrder, 'lx' | 'zqian'>;

/**
 * Returns the total of the selected orders, and the subsidy that the registrar adds if the money stays in the balance.
 * Only some types of orders get the subsidy, which is `percent` of their amount. An unknown amount or percentage counts
 * as 0.
 */
export function chosenAmounts(orders: readonly Order[], percent: string) {
  const amounts = (of: readonly Order[]) => sum(of.map(({ zqian }) => parseAmount(zqian) ?? 0));
  const total = amounts(orders);
  const rate = Math.max(0, parseDecimal(percent) ?? 0);
  const subsidy = percentOf(amounts(orders.filter(canEnjoyBalanceSubsidy)), rate, Math.ceil);
  return {
    /** The total, rounded to whole yuan. */
    rounded: Math.round(total),
    /** The total without the fraction of a yuan. */
    whole: Math.trunc(total),
    rate,
    subsidy,
    withSubsidy: Math.trunc(total) + subsidy,
  };
}

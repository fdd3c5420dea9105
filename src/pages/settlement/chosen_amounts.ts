import { canEnjoyBalanceSubsidy, type SettlementOrder } from '#/api/settlement/settlement';
import { parseAmount, parseDecimal, percentOf, sum } from '#/base/money';

type Order = Pick<SettlementOrder, 'lx' | 'zqian'>;

/** What sales come to, and what the registrar adds at `percent` to those of some types when the money stays with it. */
export function chosenAmounts(orders: readonly Order[], percent: string) {
  const amounts = (of: readonly Order[]) => sum(of.map(({ zqian }) => parseAmount(zqian)));
  const total = amounts(orders);
  const rate = Math.max(0, parseDecimal(percent));
  const subsidy = percentOf(amounts(orders.filter(canEnjoyBalanceSubsidy)), rate, Math.ceil);
  return {
    /** To the next whole yuan, as the user has chosen it. */
    rounded: Math.round(total),
    /** Of which the rest is cut off, as it is paid. */
    whole: Math.trunc(total),
    rate,
    subsidy,
    withSubsidy: Math.trunc(total) + subsidy,
  };
}

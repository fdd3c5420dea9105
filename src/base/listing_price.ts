import { percentOf, sum } from './money';

// The price that the seller of a fixed-price listing asks, and the price that the buyer pays. All results are whole
// yuan.

/** `sxf_cd` is "1" if the seller pays the buyer's fee. `fd` is the fee as a fraction of the price, such as 0.05. */
interface Fee {
  readonly sxf_cd: string;
  readonly fd: number;
}

const LEAST_FEE = 3;

const feeOf = (price: number, rate: number): number => percentOf(price, rate * 100, Math.floor);

export function getBuyerPriceBySalePrice(price: number, { sxf_cd, fd }: Fee): number {
  if (price <= 0) return 0;
  const fee = sxf_cd === '1' || fd <= 0 ? 0 : Math.max(LEAST_FEE, feeOf(price, fd));
  return Math.floor(price) + fee;
}

/** Returns the highest asking price with which the buyer pays at most `buyerPrice`. */
export function getSalePriceByBuyerPrice(buyerPrice: number, fee: Fee): number {
  let [sale, above] = [0, Math.max(0, Math.floor(buyerPrice)) + 1];
  while (above - sale > 1) {
    const middle = Math.floor((sale + above) / 2);
    if (getBuyerPriceBySalePrice(middle, fee) > buyerPrice) above = middle;
    else sale = middle;
  }
  return sale;
}

/**
 * The ways to change the prices of many listings at once, by an amount or by a percentage. The menus use this order.
 */
export const ListingPriceKind = {
  samePrice: '按统一价格',
  priceAdd: '按金额加价',
  priceDown: '按金额减价',
  rateAdd: '按比例加价',
  rateDown: '按比例减价',
  sameRate: '按统一比例',
  buyPrice: '按买家购买价格',
  costRateAdd: '按成本比例加价',
  costPriceAdd: '按成本金额加价',
} as const;
export type ListingPriceKind = keyof typeof ListingPriceKind;

interface Priced {
  /** The price that the seller asks now. */
  readonly price: number;
  readonly cost?: number;
  readonly fd?: number;
}

/** Returns the seller's new price. `value` is an amount or a percentage, depending on `type`. */
export function changedPrice(
  type: ListingPriceKind,
  value: number,
  { price, cost = 0, fd = 0 }: Priced,
): number {
  const part = (of: number) => percentOf(of, value, Math.ceil);
  const changed: Readonly<Record<ListingPriceKind, () => number>> = {
    samePrice: () => value,
    priceAdd: () => sum([price, value]),
    priceDown: () => sum([price, -value]),
    rateAdd: () => sum([price, part(price)]),
    rateDown: () => sum([price, -part(price)]),
    sameRate: () => part(price),
    buyPrice: () => {
      const sale = withoutFee(value, fd);
      return feeOf(sale, fd) > LEAST_FEE ? sale : value - LEAST_FEE;
    },
    costPriceAdd: () => sum([cost, value]),
    costRateAdd: () => sum([cost, part(cost)]),
  };
  return Math.max(0, Math.floor(changed[type]()));
}

/**
 * Returns the price without the fee. It is calculated in whole fen and hundredths of a percent, to avoid rounding
 * errors.
 */
const withoutFee = (buyerPrice: number, rate: number): number =>
  Math.ceil((Math.round(buyerPrice * 100) * 100) / (10_000 + Math.round(rate * 10_000)));

import { percentOf, sum } from './money';

// What a listing at a fixed price costs its buyer, and what its seller asks. All results are whole yuan.

/** `sxf_cd` is "1" when the seller pays the buyer's fee; `fd` is the fee as a part of the price, such as 0.05. */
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

/** The highest price that the seller can ask so that the buyer pays no more than this. */
export function getSalePriceByBuyerPrice(buyerPrice: number, fee: Fee): number {
  let [sale, above] = [0, Math.max(0, Math.floor(buyerPrice)) + 1];
  while (above - sale > 1) {
    const middle = Math.floor((sale + above) / 2);
    if (getBuyerPriceBySalePrice(middle, fee) > buyerPrice) above = middle;
    else sale = middle;
  }
  return sale;
}

/** How the prices of many listings are changed at once, by an amount or by percent; in the order of the menus. */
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
  /** What is asked now. */
  readonly price: number;
  readonly cost?: number;
  readonly fd?: number;
}

/** What the seller asks once the price is changed by `value`. */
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

/** The price without the fee, counted in whole fen and hundredths of a percent. */
const withoutFee = (buyerPrice: number, rate: number): number =>
  Math.ceil((Math.round(buyerPrice * 100) * 100) / (10_000 + Math.round(rate * 10_000)));

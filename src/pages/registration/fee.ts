import type { SuffixPrice } from '#/api/registration';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { domainSuffix } from '#/base/formats';
import { percentOf, sum } from '#/base/money';

/** What the names with one ending cost, or a name with a price of its own. */
export interface DomainFeeDetail {
  readonly suffix: string;
  readonly premium?: string;
  readonly count: number;
  /** Of each, for the first year. */
  readonly price: number;
  /** What is saved with all of them. */
  readonly discount: number;
}

export interface RegistrationFee {
  /** In the order of the names. */
  readonly details: readonly DomainFeeDetail[];
  /** The names that have a price. */
  readonly count: number;
  /** The others. */
  readonly unpriced: readonly string[];
  readonly total: number;
  /** The prices are without it already. */
  readonly discount: number;
}

/**
 * What names will cost, as far as their endings say, or `premiumOf` of those that have a price of their own; `rate` is what
 * is saved with those on offer, 0.2 for a fifth.
 */
export function calculateFee(
  names: readonly string[],
  prices: readonly SuffixPrice[],
  rate: number,
  premiumOf: (name: string) => number | undefined = () => undefined,
): RegistrationFee {
  const priceOf = new Map(prices.map((price) => [toCompareKey(price.hz), price]));
  const details = new Map<string, DomainFeeDetail>();
  const unpriced: string[] = [];
  for (const name of names) {
    const ending = domainSuffix(toDisplayDomain(name)) ?? '';
    const own = premiumOf(name);
    if (own) {
      const premium = toDisplayDomain(name);
      details.set(premium, { suffix: ending, premium, count: 1, price: own, discount: 0 });
      continue;
    }
    const found = priceOf.get(ending);
    // The price of its ending is none for a name whose own isn't known.
    if (own !== undefined || !found?.zcjg) {
      unpriced.push(name);
      continue;
    }
    const { count = 0, discount = 0 } = details.get(ending) ?? {};
    const { zcjg: price, cx } = found;
    const saved = cx === 1 ? percentOf(price, rate * 100, Math.ceil) : 0;
    details.set(ending, { suffix: ending, count: count + 1, price, discount: discount + saved });
  }
  const all = [...details.values()];
  return {
    details: all,
    count: sum(all.map(({ count }) => count)),
    unpriced,
    total: sum(all.map(({ count, price }) => count * price)),
    discount: sum(all.map(({ discount }) => discount)),
  };
}

import { type Availability, registrationPrice, type SuffixPrice } from '#/api/registration';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { domainSuffix } from '#/base/formats';
import { percentOf, sum } from '#/base/money';

/** The price of all names with one suffix, or of one premium name. */
export interface DomainFeeDetail {
  readonly suffix: string;
  readonly premium?: string;
  readonly count: number;
  /** The price of one name for the first year. */
  readonly price: number;
  /** The discount on all `count` names together. */
  readonly discount: number;
}

export interface RegistrationFee {
  /** The price for each suffix and for each premium name, in the order of the names. */
  readonly details: readonly DomainFeeDetail[];
  /** The number of names that have a price. */
  readonly count: number;
  /** The names that have no price. */
  readonly unpriced: readonly string[];
  readonly total: number;
  /** The total discount. The page only displays it: the prices and `total` already include it. */
  readonly discount: number;
}

/**
 * Calculates the price of `names`.
 * `rate` is the discount on suffixes with a special offer, for example 0.2 for 20 %. `findPremium` returns a premium
 * name with its own price, and undefined for all other names.
 */
export function calculateFee(
  names: readonly string[],
  prices: readonly SuffixPrice[],
  rate: number,
  findPremium: (name: string) => Pick<Availability, 'jg'> | undefined = () => undefined,
): RegistrationFee {
  const priceOf = new Map(prices.map((price) => [toCompareKey(price.hz), price]));
  const details = new Map<string, DomainFeeDetail>();
  const unpriced: string[] = [];
  for (const name of names) {
    const ending = domainSuffix(toDisplayDomain(name)) ?? '';
    const own = findPremium(name);
    const usual = priceOf.get(ending);
    // A premium name has its own price, not the price of its suffix. If its own price isn't known, the name counts as a
    // name without a price.
    const price = own ? registrationPrice(own) : usual?.zcjg;
    if (price === undefined) {
      unpriced.push(name);
    } else if (own) {
      const premium = toDisplayDomain(name);
      details.set(premium, { suffix: ending, premium, count: 1, price, discount: 0 });
    } else {
      const { count = 0, discount = 0 } = details.get(ending) ?? {};
      const saved = usual?.cx === 1 ? percentOf(price, rate * 100, Math.ceil) : 0;
      details.set(ending, { suffix: ending, count: count + 1, price, discount: discount + saved });
    }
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

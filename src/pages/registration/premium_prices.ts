import { type Availability, isPremium, registrationPrice } from '#/api/registration';
import { toCompareKey } from '#/base/domain_names';
import { registerCart } from './registration_cart';

/** The prices of premium names that the server has sent since the app started, by the names' compare keys. */
const heard = new Map<string, number>();

export function notePrice(name: Availability): void {
  if (isPremium(name)) heard.set(toCompareKey(name.ym), registrationPrice(name));
  else heard.delete(toCompareKey(name.ym));
}

/**
 * Returns the price of a premium name, also if only the cart still contains it. Returns undefined if the name isn't
 * known as a premium name.
 */
export function premiumPriceOf(name: string): number | undefined {
  const key = toCompareKey(name);
  const kept = registerCart().domains.all.find((each) => isPremium(each) && toCompareKey(each.ym) === key);
  return heard.get(key) ?? (kept && registrationPrice(kept));
}

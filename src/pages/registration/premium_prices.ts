import { type Availability, isPremium } from '#/api/registration';
import { toCompareKey } from '#/base/domain_names';
import { registerCart } from './registration_cart';

/** The premium names that the server has sent since the app started, by their compare keys. */
const heard = new Map<string, Availability>();

export function notePrice(name: Availability): void {
  if (isPremium(name)) heard.set(toCompareKey(name.ym), name);
  else heard.delete(toCompareKey(name.ym));
}

/**
 * Returns a premium name with its price, from the server's replies or from the registration cart. Undefined if the name
 * isn't known as a premium name.
 */
export function findPremium(name: string): Availability | undefined {
  const key = toCompareKey(name);
  return (
    heard.get(key) ??
    registerCart().domains.all.find((each) => isPremium(each) && toCompareKey(each.ym) === key)
  );
}

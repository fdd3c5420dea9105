import { type Availability, isPremium, registrationPrice } from '#/api/registration';
import { toCompareKey } from '#/base/domain_names';
import { registerCart } from './registration_cart';

/** What names with a price of their own cost, as far as the registrar has said since the start. */
const heard = new Map<string, number>();

export function notePrice(name: Availability): void {
  if (isPremium(name)) heard.set(toCompareKey(name.ym), registrationPrice(name));
  else heard.delete(toCompareKey(name.ym));
}

/** Of one that lies in the cart, the price is known from there too. */
export function premiumPriceOf(name: string): number | undefined {
  const key = toCompareKey(name);
  const kept = registerCart().domains.all.find((each) => isPremium(each) && toCompareKey(each.ym) === key);
  return heard.get(key) ?? (kept && registrationPrice(kept));
}

/*
 * Answers the list of expiring domains, also without an account: the drops are filtered by the
 * form, ordered, and paged into rows marked with the account's own backorders.
 */
import { aboutNames, type Conditions, days, fitting, inOrder } from '../conditions';
import { pageOf } from '../reply';
import { day, DAY, type Drop, pastOf, time } from '../world';
import type { OpenEndpoint } from './index';

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'newcha/get_list_app': (world, form, { account }) => {
    const found = inOrder(fitting(world.drops.values(), form, CONDITIONS), form, [
      ({ at }) => at,
      ({ domain }) => domain.indexOf('.'),
      registeredAt,
    ]);
    // Without an account, `uid` is compared with undefined, so no row counts as ordered.
    const orders = [...world.backorders.values()].filter(({ uid }) => uid === account?.uid);
    const ordered = new Set(orders.map(({ domain }) => domain));
    return pageOf(found, form, (drop) => ({
      ym: drop.domain,
      cd: drop.domain.indexOf('.'),
      zcsj: day(registeredAt(drop)),
      scsj: time(drop.at),
      zt: drop.at > Date.now() ? 1 : 0,
      ydzt: ordered.has(drop.domain) ? 1 : 0,
      key: String(drop.id),
    }));
  },
};

/**
 * With `years` 4, this gives 5 × 365 = 1825 days before the drop. Leap days aren't counted.
 */
const registeredAt = ({ domain, at }: Drop): number => at - (pastOf(domain).years + 1) * 365 * DAY;

const CONDITIONS: Conditions<Drop> = {
  ...aboutNames(({ domain }) => domain),
  ...days('zcsj', registeredAt),
  /** Those that are still to be deleted, those that are gone, or those of some days. */
  scsj: ({ at }, value) => {
    // `>` binds tighter than `===`: for "yi" the right side is false, so drops whose time has come
    // pass.
    if (value === 'wei' || value === 'yi') return at > Date.now() === (value === 'wei');
    return value.split(',').includes(day(at));
  },
};

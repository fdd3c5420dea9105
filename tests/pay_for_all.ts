import type { Domain, World } from '../sandbox/world';

/**
 * Marks all domains as paid, and returns the domains that were unpaid. Otherwise a reminder of unpaid domains would
 * cover the first page.
 */
export function payForAll({ domains }: World): readonly Domain[] {
  const unpaid = [...domains.values()].filter(({ state }) => state === 100);
  for (const domain of unpaid) domain.state = 0;
  return unpaid;
}

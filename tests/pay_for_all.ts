import type { Domain, World } from '../sandbox/world';

/** Else a reminder of what isn't paid for would lie over whatever comes first. Answers the domains that it was about. */
export function payForAll({ domains }: World): readonly Domain[] {
  const unpaid = [...domains.values()].filter(({ state }) => state === 100);
  for (const domain of unpaid) domain.state = 0;
  return unpaid;
}

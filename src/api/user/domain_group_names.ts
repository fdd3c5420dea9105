import { Failure } from '#/base/failure';
import type { Choice } from '#/base/record';
import { optionsOf } from './options';

const groupsOfDomains = optionsOf('ymfz', { jzjl: '1', fz: '2' });

/** The names of the account's groups by their ids. Without them pages just show none. */
export async function getGroupIdNameMap(): Promise<ReadonlyMap<string, string>> {
  try {
    return buildGroupIdNameMap(await groupsOfDomains());
  } catch (error) {
    if (error instanceof Failure) return new Map();
    throw error;
  }
}

/** "-" stands for no group. */
export const buildGroupIdNameMap = (groups: readonly Choice[]): ReadonlyMap<string, string> =>
  new Map(
    groups
      .map(({ value, label }) => [value.trim(), label.trim()] as const)
      .filter(([id, name]) => id && id !== '-' && name),
  );

import { domainToUnicode } from 'node:url';
import { done } from '../../reply';
import { REGISTRARS, STATES, suffixOf } from '../../world';
import type { Endpoint } from '../index';
import { idsByName } from '../options';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** The account's own options for the advanced filter of the domain list, from label to value. */
  'user_ym/v_ym': (world, _, { account }) => {
    const any = { 不限: '' };
    const suffixes = new Set(world.domainsOf(account).map(({ name }) => suffixOf(name)));
    const states = Object.entries(STATES).map(([state, label]) => [label, state]);
    return {
      ...done,
      data: {
        xx: {
          ymhz: {
            ...any,
            ...Object.fromEntries([...suffixes].map((suffix) => [`.${domainToUnicode(suffix)}`, suffix])),
          },
          ymzcs: { ...any, ...Object.fromEntries(REGISTRARS.map((name) => [name, name])) },
          ymzt: { ...any, ...Object.fromEntries(states) },
          ymmb: { ...any, ...idsByName(account.templates.values()) },
        },
        ymfz: { ...any, ...idsByName(account.groups.values()) },
      },
    };
  },
};

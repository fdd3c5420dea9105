import { filterRows } from '../../conditions';
import { done, itemsOf, pageOf } from '../../reply';
import { formatTime, toAscii } from '../../world';
import { collectedOf } from '../backorders/backorders';
import type { Endpoint } from '../index';

/** The expiring domains that the user has saved. */
export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Lists the saved domains, without those that have already been deleted. */
  'user_main/mysc_list': (world, form, { account }) => {
    const drops = new Map([...world.drops.values()].map((drop) => [drop.domain, drop]));
    const collected = [...drops.values()].filter(
      ({ domain, at }) => account.collected.has(domain) && at > Date.now(),
    );
    const found = filterRows(collected, form);
    found.sort((a, b) => (form.order === 'asc' ? a.at - b.at : b.at - a.at));
    return pageOf(found, form, ({ domain, at }) => ({
      ym: domain,
      scsj: formatTime(at),
      sj: formatTime(account.collected.get(domain)!),
    }));
  },

  /** Removes domains from the saved ones. Without `ym`, removes all. */
  'user_main/mysc_qing': (_, form, { account }) => {
    const names = itemsOf(form, 'ym');
    if (names.length === 0) account.collected.clear();
    for (const name of names) account.collected.delete(toAscii(name));
    return { ...done, msg: '操作成功' };
  },
  'user_main/get_ymsc_list': (world, _, { account }) => {
    const found = collectedOf(world, account);
    return {
      ...done,
      count: found.length,
      data: found.map((drop) => ({ ym: drop.domain, scsj: formatTime(drop.at) })),
    };
  },
};

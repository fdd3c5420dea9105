import { done, itemsOf, pageOf } from '../../reply';
import { formatTime, toAscii } from '../../world';
import { collectedOf } from '../backorders/backorders';
import type { Endpoint } from '../index';

/** The drops that an account has put by. */
export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Those that are gone are no longer in it. */
  'user_main/mysc_list': (world, form, { account }) => {
    const drops = new Map([...world.drops.values()].map((drop) => [drop.domain, drop]));
    const found = [...drops.values()].filter(
      ({ domain, at }) => account.collected.has(domain) && at > Date.now(),
    );
    found.sort((a, b) => (form.order === 'asc' ? a.at - b.at : b.at - a.at));
    return pageOf(found, form, ({ domain, at }) => ({
      ym: domain,
      scsj: formatTime(at),
      sj: formatTime(account.collected.get(domain)!),
    }));
  },

  /** Takes these domains out of it, or all when none is named. */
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

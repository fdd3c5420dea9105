/*
 * Serves a list of domain reminders and lets requests add, edit and delete them and switch off
 * ways of sending. The reminders belong to the world, and the switched-off kinds to the account.
 * Requests change both arrays in place, so later requests see the result. The domain serves as the
 * id of a reminder, so adding has to refuse a domain that is already in the list.
 */
import { filterRows, matchesWords, oneOf } from '../../conditions';
import { done, itemsOf, outcomes, pageOf, refused } from '../../reply';
import { formatTime, lazyState, toAscii, type World } from '../../world';
import type { Endpoint } from '../index';

interface Reminder {
  readonly domain: string;
  readonly at: number;
  remark: string;
}

/** The ways of sending reminders that an account can switch off: e-mail, text message and site message. */
const KINDS = { 1: '不提醒邮件', 2: '不提醒短信', 3: '不提醒站内信' } as const;
/**
 * Holds keys of KINDS. At first, only text messages are off.
 */
const ignoredBy = lazyState((): string[] => ['2']);

const REMARKS = ['客户在等', '', '和 .com 一起买', '', ''];
/**
 * Takes rows 7, 67, 127 and so on from the drops followed by the listings. Each reminder is 7e7 ms
 * (about 19 hours) older than the one before, so the list starts newest first.
 */
const remindersOf = lazyState((world: World): Reminder[] =>
  [...world.drops.values(), ...world.listings.values()]
    .filter((_, i) => i % 60 === 7)
    .map(({ domain }, i) => ({ domain, at: Date.now() - i * 7e7, remark: REMARKS[i % REMARKS.length]! })),
);

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/ydtx_list': (world, form, { account }) => {
    const drops = [...world.drops.values()].filter(({ at }) => at > Date.now());
    const open = new Set(drops.map(({ domain }) => domain));
    // State 1 needs a drop that is still ahead. A domain whose drop has passed, or that has none,
    // gets 2.
    const stateOf = ({ domain }: Reminder) => (open.has(domain) ? '1' : '2');
    const found = filterRows(remindersOf(world), form, {
      // The value 0 stands for both states.
      zt: (reminder, value) => value === '0' || oneOf(stateOf)(reminder, value, form),
      sou: ({ domain }, words) => matchesWords(domain, words),
    });
    const page = pageOf(found, form, (reminder) => ({
      id: reminder.domain,
      ym: reminder.domain,
      sj: formatTime(reminder.at),
      bz: reminder.remark,
      zt: stateOf(reminder),
    }));
    const kinds = Object.entries(KINDS).map(([lx, mc]) => ({ lx, mc }));
    return { ...page, ydtxpc_lx: kinds, ydtxpc_sz: ignoredBy(account) };
  },

  'user_main/set_ydtxpc': (_, { pclx = '' }, { account }) => {
    // Splitting an empty string would give one empty code, which the check below refuses. An empty
    // field has to clear the list instead.
    const codes = pclx ? pclx.split(',') : [];
    if (codes.some((code) => !(code in KINDS))) return refused('提醒类型不正确');
    ignoredBy(account).splice(0, Infinity, ...codes);
    return done;
  },

  'user_main/ydtx_add': (world, form) => {
    const reminders = remindersOf(world);
    return outcomes(
      itemsOf(form, 'ym').map((ym) => {
        const domain = toAscii(ym);
        if (!/^[a-z\d-]+(\.[a-z\d-]+)+$/.test(domain)) return { ...refused('域名格式不正确'), ym };
        // The list grows during this loop, so a name that occurs twice in one request is added
        // once and then refused.
        if (reminders.some((each) => each.domain === domain)) return { ...refused('该域名已添加过提醒'), ym };
        reminders.unshift({ domain, at: Date.now(), remark: form.bz ?? '' });
        return { ...done, msg: '添加成功', ym };
      }),
    );
  },

  'user_main/ydtx_edit': (world, { ym = '', bz = '' }) => {
    const reminder = remindersOf(world).find(({ domain }) => domain === toAscii(ym));
    if (!reminder) return refused('提醒不存在');
    reminder.remark = bz;
    return { ...done, msg: '修改成功' };
  },

  'user_main/ydtx_del': (world, form) => {
    const reminders = remindersOf(world);
    const names = new Set(itemsOf(form, 'ym').map(toAscii));
    const left = reminders.filter(({ domain }) => !names.has(domain));
    // Equal lengths mean that no name matched. If at least one matched, names without a reminder
    // are passed over silently.
    if (left.length === reminders.length) return refused('没有可删除的提醒');
    const count = reminders.length - left.length;
    reminders.splice(0, Infinity, ...left);
    return { ...done, msg: `成功删除${count}条提醒` };
  },
};

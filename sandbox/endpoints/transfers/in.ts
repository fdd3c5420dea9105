/*
 * Moves domains from other registrars to this one. `verdict` checks a line and sets its price, for
 * the check in advance as well as for `zhuanru_add`, which then charges the account and records a
 * transfer in state 0. The transfers live in the array from `transfersOf`, which the other
 * endpoints read and in which they update the holder's e-mail state.
 */
import { filterRows, matchesWords, oneOf } from '../../conditions';
import { done, itemsOf, optionsIn, outcomes, pageOf, refused, type Reply } from '../../reply';
import {
  type Account,
  DAY,
  formatTime,
  lazyState,
  SUFFIXES,
  suffixOf,
  toAscii,
  type World,
} from '../../world';
import type { Endpoint, OptionTable } from '../index';

/**
 * `cost` is the price at submission, including the surcharge for a short name.
 */
interface Transfer {
  readonly id: number;
  readonly name: string;
  readonly cost: number;
  readonly at: number;
  state: keyof typeof STATES;
  /** The state of the domain holder's e-mail address: 0 and 2 unknown, 1 being looked up, 3 known. */
  mail: number;
}
const STATES = { 0: '转入中', 1: '转入成功', 2: '转入失败' } as const;

/** The transfers of an account, newest first. */
const transfersOf = lazyState(({ uid }: Account): Transfer[] =>
  ['meadowbirch.com', 'qinghe.cn', 'xn--fiq228c.com', 'coralreef.net', 'lanting.top'].map((name, i) => ({
    id: uid * 10 + i,
    name,
    cost: costOf(name),
    at: Date.now() - (i * 3 + 1) * DAY,
    state: ([0, 0, 0, 1, 2] as const)[i]!,
    mail: [0, 1, 3, 3, 3][i]!,
  })),
);

/**
 * A suffix without its own entry costs as much as a renewal of .com, so `SUFFIXES` must contain
 * `com`.
 */
const costOf = (name: string): number => (SUFFIXES[suffixOf(name)] ?? SUFFIXES.com!).renewal;

export const tables: Readonly<Record<string, OptionTable>> = {
  zrzt: () => ({ zrzt: optionsIn(STATES) }),
};

/**
 * Checks a line "domain|transfer code". A domain with a single character before the dot costs ten times as much. For
 * such a domain, `yijia` contains the price.
 */
function verdict(world: World, account: Account, line: string): Reply & { readonly name: string } {
  // A line without "|" gets an empty code, which the check of the code below refuses.
  const [typed = '', code = ''] = line.split('|');
  const name = toAscii(typed);
  const no = (msg: string, more = {}) => ({ ...refused(msg), ...more, name });
  if (!name.includes('.')) return no('域名格式不正确');
  // Tested before the wider check in `world.domains`, so that the user's own domain gets a message
  // of its own.
  if (world.ownDomain(account, name)) return no('域名已在您的账号下');
  if (world.domains.has(name)) return no('域名已在本站，请联系持有者PUSH');
  // Only a running transfer blocks the name, so one that failed can be submitted again.
  if (transfersOf(account).some((each) => each.name === name && each.state === 0))
    return no('域名正在转入中');
  if (name.includes('free')) return no('域名未注册，无法转入', { cz: 'zc' });
  // Spaces around the code are ignored, but not within it: " abc123 " passes, "abc 123" doesn't.
  if (!/^\S{6,}$/.test(code.trim())) return no('转移密码不正确');
  // The dot at index 1 means a single character, as in "a.com". If the usual cost is 70, `qian`
  // becomes 700 and `yijia` "700".
  const isDear = name.indexOf('.') === 1;
  const qian = costOf(name) * (isDear ? 10 : 1);
  return { ...done, msg: '可以转入', name, qian, ...(isDear && { yijia: `${qian}` }) };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/zhuanru_ymyz': (world, { ym = '' }, { account }) => verdict(world, account, ym),

  /**
   * Transfers domains to this registrar. If a domain costs more than usual, `qr` must contain the price as the user's
   * consent.
   */
  'user_ym/zhuanru_add': (world, form, { account }) => {
    const agreed = itemsOf(form, 'qr');
    // Lines are handled in order and matched with `qr` by position, so both lists must keep the
    // same order.
    const answers = itemsOf(form, 'ym').map((line, i) => {
      const { name, ...answer } = verdict(world, account, line);
      if (answer.code < 1) return { ...answer, ym: line };
      const { qian, yijia = '' } = answer as Reply & { readonly qian: number; readonly yijia?: string };
      // The consent is compared as text: for a price of 700, the entry has to be exactly "700".
      if (agreed[i] !== yijia) return { ...refused('溢价域名，请确认价格'), ym: line };
      // The last check, since it takes the money. Each line is charged separately, so a refusal
      // here doesn't undo the lines before it.
      const short = world.charge(account, qian * 100, 3, name);
      if (short) return { ...short, ym: line };
      const id = world.newId();
      // Recorded before the next line is judged, so a repeated domain in the same form is refused
      // as already in transfer, not charged twice.
      transfersOf(account).unshift({ id, name, cost: qian, at: Date.now(), state: 0, mail: 0 });
      return { ...done, msg: '转入已提交', ym: line, qian };
    });
    return outcomes(answers);
  },

  'user_ym/zhuanru_list': (_, form, { account }) => {
    const found = filterRows(transfersOf(account), form, {
      sou: ({ name }, words) => matchesWords(name, words),
      zt: oneOf(({ state }) => state),
    });
    return pageOf(found, form, ({ id, name, cost, at, state, mail }) => ({
      id,
      ym: name,
      qian: cost.toFixed(2),
      sj: formatTime(at),
      zt: state,
      zt_txt: `<font color='red'>${STATES[state]}</font>`,
      whoisemail: mail === 3 ? `holder@${name}` : '',
      whoisemailzt: mail,
    }));
  },

  'user_ym/zhuanru_ok': (_, { id }, { account }) => {
    const transfer = transfersOf(account).find((each) => String(each.id) === id);
    // An unknown id is refused here too. For a running transfer, the endpoint only replies and
    // leaves the state at 0.
    if (transfer?.state !== 0) return refused('该域名不在转入中');
    return { ...done, msg: '状态已更新，请等待原注册商确认' };
  },

  'user_ym/zhuanru_whoisemail': (_, { ym }, { account }) => {
    // `ym` is compared without conversion, so it has to be the ASCII name, as the list returns it.
    const transfer = transfersOf(account).find(({ name, state }) => name === ym && state === 0);
    if (!transfer) return refused('该域名不在转入中');
    // Read before the next line overwrites it, because the message depends on whether the address
    // was known already.
    const wasKnown = transfer.mail === 3;
    transfer.mail = 3;
    return { ...done, msg: wasKnown ? '确认邮件已重发' : '邮箱已获取' };
  },
};

/*
 * Lets an account move its domains to another registrar: it checks a domain, files requests, lists
 * them, and cancels or completes them. Checking and filing share one set of rules, so a domain
 * that passes the check can still be refused later if its state has changed by then. Filing
 * charges the fee, marks the domain and puts a request at the front of the account's list. The
 * list and the follow-up operation then work on that same array, and cancelling undoes the mark
 * and the charge.
 */
import { filterRows, matchesWords, oneOf } from '../../conditions';
import { done, type Form, itemsOf, optionsIn, pageOf, refused, type Reply } from '../../reply';
import { type Account, DAY, type Domain, formatTime, lazyState, type Movement } from '../../world';
import type { Endpoint, OptionTable } from '../index';
import { priceOf, protectionRefusal } from '../portfolio/domains';
import { OUTSIDE, outsideAccountsOf } from './registrar_accounts';

interface Request {
  readonly id: number;
  readonly name: string;
  /**
   * A value of `WAYS`, not the text that the app sent, so it can be compared with '普通转出' whatever
   * script the app uses.
   */
  readonly way: string;
  /**
   * The name of the registrar (`mc`), not its code. Empty for ways other than the quick one.
   */
  readonly registrar: string;
  readonly reasons: string;
  readonly at: number;
  state: keyof typeof STATES;
  /** The payment of the fee. Undefined if the transfer is free. */
  readonly payment?: Movement;
}
/**
 * The order of the keys matters: 0 and 1 are open requests, while 2, 5 and 10 are finished.
 * Cancelling is allowed only up to 1.
 */
const STATES = { 0: '等待处理', 1: '转出中', 2: '转出失败', 5: '已取消', 10: '转出成功' } as const;

/**
 * The ways to transfer a domain to another registrar. Requests contain the keys, and lists show the values. Apps in
 * traditional Chinese send traditional characters.
 */
const WAYS: Readonly<Record<string, string>> = {
  快速转出: '快速转出',
  快速轉出: '快速转出',
  转出: '普通转出',
  轉出: '普通转出',
  转入原注册商: '转入原注册商',
  轉入原註冊商: '转入原注册商',
};

/** The requests of an account, newest first. */
const requestsOf = lazyState(({ uid }: Account): Request[] =>
  [
    ['harborlight.com', '普通转出', 1],
    ['xn--fiq228c.cn', '快速转出', 0],
    ['yunduan.net', '快速转出', 2],
    ['oldpine.com', '转入原注册商', 5],
    ['shanlan.cn', '普通转出', 10],
  ].map(([name, way, state], i) => ({
    id: uid * 10 + i,
    name: name as string,
    way: way as string,
    registrar: way === '快速转出' ? '云海注册' : '',
    reasons: ['域名出售了', '续费价格太高,其他'][i % 2]!,
    at: Date.now() - (i * 2 + 1) * DAY,
    state: state as Request['state'],
  })),
);

export const tables: Readonly<Record<string, OptionTable>> = {
  zczt: () => ({ zczt: optionsIn(STATES) }),
  // The name is both key and value, because requests store the name and the list filters by it.
  zczcs: () => ({ zczcs: [Object.fromEntries(OUTSIDE.map(({ mc }) => [mc, mc]))] }),
};

const isQuick = ({ fs = '' }: Form): boolean => WAYS[fs] === '快速转出';
/**
 * In yuan: the renewal price for a quick transfer, otherwise 0.
 */
const feeOf = (domain: Domain, form: Form): number => (isQuick(form) ? priceOf(domain).renewal : 0);

/**
 * Returns the refusal for the first rule that the domain breaks, or undefined if it may leave. It
 * changes nothing, so it can run any number of times.
 */
function whatIsWrong(account: Account, domain: Domain, form: Form): Reply | undefined {
  const { fs = '', zcs = '' } = form;
  const { state, registered } = domain;
  const kept = protectionRefusal(domain);
  if (!(fs in WAYS)) return refused('转出方式不正确');
  if (kept) return refused(kept);
  // Filing a request sets the state to 88, so a second request for the same domain ends here.
  if (state !== 0) return refused('域名当前状态无法转出');
  // A domain registered 59 days ago is refused, one registered 61 days ago passes.
  if (registered > Date.now() - 60 * DAY) return refused('域名注册或转入不满60天，无法转出');
  if (isQuick(form) && !outsideAccountsOf(account).has(zcs))
    return refused('您还没有设置该注册商的转入账户', -99);
  return undefined;
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/zhuanchu_yz': (world, form, { account }) => {
    const domain = world.ownDomain(account, form.ym ?? '');
    if (!domain) return refused('域名不在您的账号下');
    return whatIsWrong(account, domain, form) ?? { ...done, msg: '可以转出', qian: feeOf(domain, form) };
  },

  'user_ym/zhuanchu_add': (world, form, { account }) => {
    const reasons = itemsOf(form, 'sm');
    // Checked before the loop, so without a reason the whole batch is refused and no domain is
    // charged.
    if (reasons.length === 0) return refused('请选择转出原因');
    return world.answerForEach(account, form, (domain) => {
      const wrong = whatIsWrong(account, domain, form);
      const fee = feeOf(domain, form);
      // The charge runs only if no rule is broken, and a refused charge leaves the domain
      // untouched. The fee is in yuan and is multiplied by 100 for the charge: 65 becomes 6500.
      const short = wrong ?? (fee > 0 ? world.charge(account, fee * 100, 3, domain.name) : undefined);
      if (short) return short;
      domain.state = 88;
      // Added at the front to keep the newest request first. The payment is read from
      // `movements[0]` straight after the charge, so nothing may add another movement in between.
      requestsOf(account).unshift({
        id: world.newId(),
        name: domain.name,
        way: WAYS[form.fs!]!,
        registrar: (isQuick(form) && OUTSIDE.find(({ zcs }) => zcs === form.zcs)?.mc) || '',
        reasons: reasons.join(),
        at: Date.now(),
        state: isQuick(form) ? 0 : 1,
        payment: fee > 0 ? account.movements[0] : undefined,
      });
      return { ...done, msg: '转出申请已提交' };
    });
  },

  'user_ym/zhuanchu_list': (_, form, { account }) => {
    // The way is compared after translation through `WAYS`, so a filter in traditional characters
    // finds the same rows. An unknown way finds none.
    const found = filterRows(requestsOf(account), form, {
      sou: ({ name }, words) => matchesWords(name, words),
      zt: oneOf(({ state }) => state),
      zcs: oneOf(({ registrar }) => registrar),
    }).filter(({ way }) => !form.fs || way === WAYS[form.fs]);
    return pageOf(found, form, ({ id, name, way, registrar, reasons, at, state }) => ({
      id,
      ym: name,
      fs: way,
      zcs: registrar,
      zc_sm: reasons,
      sj: formatTime(at),
      zt: state,
      zt_txt: STATES[state],
      qxok: state <= 1 ? 1 : 0,
      code: state === 2 ? '域名处于锁定状态，请先解除锁定' : '',
    }));
  },

  'user_ym/zhuanchu_cz': (world, { id, fs }, { account }) => {
    const request = requestsOf(account).find((each) => String(each.id) === id);
    if (!request || request.state > 1) return refused('该申请已结束，无法操作');
    // Can be undefined, since a request may name a domain that the account doesn't own. The
    // request itself still changes then.
    const domain = world.ownDomain(account, request.name);
    if (fs === 'qx') {
      request.state = 5;
      if (domain) domain.state = 0;
      if (request.payment) world.refund(account, request.payment);
      return { ...done, msg: '转出申请已取消' };
    }
    // Ordinary requests start in state 1 and get past this line at once. Quick ones never do.
    if (request.way !== '普通转出' || request.state !== 1) return refused('该域名没有转移码');
    if (fs !== 'wyzc') return { ...done, msg: '转移码已发送到您的邮箱' };
    request.state = 10;
    if (domain) domain.gone = { at: Date.now(), reason: 88 };
    return { ...done, msg: '已确认转出' };
  },
};

import { filterRows, matchesWords, oneOf } from '../conditions';
import { done, type Form, itemsOf, optionsIn, pageOf, refused } from '../reply';
import { DAY, type Domain, formatTime, lazyState } from '../world';
import type { Endpoint, OptionTable } from './index';
import { priceOf } from './portfolio/domains';

const YEAR = 365 * DAY;
/** How long a renewal takes. */
const RENEWING_MS = 20_000;

interface Renewal {
  readonly name: string;
  readonly expired: number;
  readonly years: string;
  readonly cost: number;
  readonly at: number;
  state: keyof typeof RENEWAL_STATES;
}
const RENEWAL_STATES = { 0: '续费中', 1: '续费成功', 2: '已取消', 9: '续费失败' } as const;

/** The renewals of an account, newest first. At the start, the list contains a few old renewals. */
const renewalsOf = lazyState((): Renewal[] =>
  ['qianfan.cn', 'yunshan.com', 'xn--fiq228c.cn'].map((name, i) => {
    const at = Date.now() - (30 + i * 9) * DAY;
    return { name, expired: at + 20 * DAY, years: '1', cost: 79, at, state: i === 2 ? 9 : 1 };
  }),
);

export const tables: Readonly<Record<string, OptionTable>> = {
  xfzt: () => ({ xfzt: optionsIn(RENEWAL_STATES) }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Returns whether a domain can be renewed, and the price. If only another registry interface can renew it, `cs` names
   * this interface.
   */
  'user_ym/xufei_yz': (world, { ym = '', ...terms }, { account }) => {
    const domain = world.ownDomain(account, ym);
    const wrong = domain ? whatIsWrong(domain, terms) : '域名不在您的账号下';
    if (!domain || wrong)
      return { ...refused(wrong!), ym, ...(domain && isSensitive(domain) && { cs: { jk: ABROAD } }) };
    const { yijia, qian } = costOf(domain, terms.nian);
    return { ...done, msg: '可以续费', ym, qian, ...(yijia && { yijia: '1', qr: `${qian}` }) };
  },

  /** Renews domains. If a domain costs more than usual, `qr` must contain "domain|price" as the user's consent. */
  'user_ym/xufei_add': (world, form, { account }) => {
    const { nian = '' } = form;
    const agreed = new Set(itemsOf(form, 'qr'));
    if (itemsOf(form, 'ym').length > 10) return refused('一次最多提交10个域名');
    return world.answerForEach(account, form, (domain, ym) => {
      const wrong = whatIsWrong(domain, form);
      if (wrong) return refused(wrong);
      const { yijia, qian } = costOf(domain, nian);
      if (yijia && !agreed.has(`${ym}|${qian}`))
        return { ...refused('溢价域名，请确认价格'), yijia: '1', qr: `${qian}` };
      const short = world.charge(account, qian * 100, 3, domain.name);
      if (short) return short;
      domain.busy = 'renewal';
      const { name, expires: expired } = domain;
      const renewal: Renewal = { name, expired, years: nian, cost: qian, at: Date.now(), state: 0 };
      renewalsOf(account).unshift(renewal);
      const renewed = () => {
        renewal.state = 1;
        Object.assign(domain, { expires: expired + Number(nian) * YEAR, busy: undefined });
      };
      setTimeout(renewed, RENEWING_MS).unref();
      return { ...done, msg: '续费已提交', qian };
    });
  },

  'user_ym/xufei_list': (_, form, { account }) => {
    const found = filterRows(renewalsOf(account), form, {
      sou: ({ name }, words) => matchesWords(name, words),
      zt: oneOf(({ state }) => state),
    });
    return pageOf(found, form, ({ name, expired, years, cost, at, state }) => ({
      ym: name,
      dqsj: formatTime(expired),
      xfnian: years,
      qian: cost.toFixed(2),
      sj: formatTime(at),
      zt: state,
      zt_txt: RENEWAL_STATES[state],
      jk_txt: '国际',
    }));
  },
  /** Returns what it costs to get an expired domain back: the prices of the redemption and of the renewal. */
  'user_ym/cha_shxfjg': (world, { ym = '' }, { account }) => {
    const domain = world.ownDomain(account, ym);
    if (!domain) return refused('域名不在您的账号下');
    const { renewal, redemption } = priceOf(domain);
    return { ...done, data: { shjg: redemption, xfjg: renewal } };
  },
};

/** The code of the international registry interface. */
const ABROAD = '1';
const isSensitive = ({ name }: Domain): boolean => name.includes('lottery');

function whatIsWrong(domain: Domain, { nian = '', jk }: Form): string | undefined {
  const { busy, expires } = domain;
  if (!/^[1-9]$/.test(nian)) return '续费年限不正确';
  if (busy === 'renewal') return '域名正在续费中';
  if (expires < Date.now() - 30 * DAY) return '域名已过期超过30天，请提交工单赎回';
  if (expires + Number(nian) * YEAR > Date.now() + 10 * YEAR) return '域名最长只能续费到10年';
  if (isSensitive(domain) && jk !== ABROAD) return '域名包含敏感词';
  return undefined;
}

/** Returns the price of a renewal. Domains with a single character before the dot cost ten times as much. */
function costOf(domain: Domain, nian = '') {
  const yijia = domain.name.indexOf('.') === 1;
  return { yijia, qian: priceOf(domain).renewal * Number(nian) * (yijia ? 10 : 1) };
}

import { filterRows, matchesWords } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, ACCOUNTS, DAY, formatTime, lazyState, type World } from '../../world';
import type { Endpoint } from '../index';
import { protectionRefusal } from '../portfolio/domains';

/**
 * An exchange of domains between two accounts. `from` started it: this account gives the domains `given` and receives
 * the domains `got`.
 */
interface Exchange {
  readonly id: number;
  readonly from: number;
  readonly to: number;
  readonly given: readonly string[];
  got: readonly string[];
  readonly at: number;
  ended?: number;
  state: keyof typeof STATES;
}
const STATES = { 0: '等待接收方确认', 1: '等待发起方确认', 2: '交换成功', 3: '已取消' } as const;

const [trader, shop] = ACCOUNTS;

/** The exchanges of all accounts, newest first. */
const exchangesOf = lazyState((world: World): Exchange[] =>
  ([1, 0, 2, 3, 0, 2] as const).map((state, i) => {
    const [from, to] = i < 4 ? [trader.uid, shop.uid] : [shop.uid, trader.uid];
    const [given, got] = [[`swap${i}.com`, 'xn--fiq228c.net'], [`gain${i}.cn`]];
    if (state === 1) world.add({ name: got[0]!, owner: to });
    if (state < 2) world.add({ name: given[0]!, owner: from });
    const at = Date.now() - (i + 1) * DAY;
    const end = state === 2 ? { ended: at + 3e7 } : {};
    return { id: 9000 + i, from, to, given, got: state === 1 || state === 2 ? got : [], at, state, ...end };
  }),
);

/** The fee in yuan. The account that started the exchange pays it. */
const feeOf = ({ given, got }: Exchange): number =>
  Math.min(100, Math.max(10, (given.length + got.length) * 5));

const hand = (world: World, names: readonly string[], uid: number) => {
  for (const name of names)
    Object.assign(world.domains.get(name) ?? {}, { owner: uid, received: Date.now() });
};

/**
 * Reads a field with one domain per line. `wrong` is an error message if the account can't give away one of these
 * domains.
 */
function offeredNames(world: World, account: Account, lines = '') {
  const domains = lines.split('\n').map((line) => world.ownDomain(account, line));
  const wrong = domains
    .map((domain) => (domain ? protectionRefusal(domain) : '域名不在您的账号下'))
    .find(Boolean);
  return { names: domains.flatMap((domain) => domain?.name ?? []), wrong };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/jiaohuan': (world, { ymlb, puid, pemail, chkagreement }, { account }) => {
    const to = world.accounts.get(Number(puid));
    const { names: given, wrong } = offeredNames(world, account, ymlb);
    if (!to || to === account || to.email !== pemail) return refused('接收方账户ID与邮箱不匹配');
    if (chkagreement !== '1') return refused('请先同意《域名交换规则》');
    if (wrong) return refused(wrong);
    const parts = { id: world.newId(), from: account.uid, to: to.uid, given, got: [] };
    exchangesOf(world).unshift({ ...parts, at: Date.now(), state: 0 });
    return { ...done, msg: '交换请求已发送' };
  },

  'user_ym/jiaohuan_list': (world, form, { account }) => {
    const side = form.fs === '0' ? 'from' : 'to';
    const own = exchangesOf(world).filter((exchange) => exchange[side] === account.uid);
    const found = filterRows(own, form, {
      sou: ({ given }, words) => given.some((name) => matchesWords(name, words)),
    });
    return pageOf(found, form, ({ id, from, to, given, at, ended, state }) => ({
      id,
      uid: from,
      puid: to,
      uymlb: given,
      czsj: formatTime(at),
      oksj: ended ? formatTime(ended) : '',
      zt: state,
      zt_txt: STATES[state],
    }));
  },

  'user_ym/jh_xq': (world, { id }, { account }) => {
    const exchange = exchangesOf(world).find((each) => String(each.id) === id);
    if (!exchange || ![exchange.from, exchange.to].includes(account.uid)) return refused('交换不存在');
    const { from, to, given, got, ended, state } = exchange;
    return {
      ...done,
      data: {
        id,
        uid: from,
        puid: to,
        uymlb: given,
        pymlb: got,
        fang: from === account.uid ? '发起方' : '接收方',
        fwqian: feeOf(exchange),
        oksj: ended ? formatTime(ended) : '',
        zt: state,
        zt_txt: STATES[state],
      },
    };
  },

  /**
   * `fs` 0: the second account adds its domains. `fs` 1: the first account confirms the exchange. In both cases, `id`
   * is the `uid` of the other account.
   * `fs` 2: cancels the exchange with this `id`.
   */
  'user_ym/jiaohuan_cz': (world, { fs, id, ymlb, chkagreement }, { account }) => {
    const { uid } = account;
    const exchange = exchangesOf(world).find(({ from, to, state, ...each }) => {
      if (fs === '2') return String(each.id) === id && [from, to].includes(uid) && state < 2;
      const [me, other] = fs === '0' ? [to, from] : [from, to];
      return me === uid && String(other) === id && state === Number(fs);
    });
    if (!exchange) return refused('该交换已结束');
    if (fs === '2') {
      exchange.state = 3;
      return { ...done, msg: '交换已取消' };
    }
    if (chkagreement !== '1') return refused('请先同意《域名交换规则》');
    if (fs === '0') {
      const { names: got, wrong } = offeredNames(world, account, ymlb);
      if (wrong) return refused(wrong);
      Object.assign(exchange, { got, state: 1 });
      return { ...done, msg: '已确认，等待发起方再次确认' };
    }
    // Checks the protection again, because an owner can protect a domain after offering it.
    const domains = [...exchange.given, ...exchange.got].flatMap((name) => world.domains.get(name) ?? []);
    const kept = domains.map(protectionRefusal).find(Boolean);
    if (kept) return refused(kept);
    const short = world.charge(account, feeOf(exchange) * 100, 4, exchange.given[0]!);
    if (short) return short;
    hand(world, exchange.given, exchange.to);
    hand(world, exchange.got, exchange.from);
    Object.assign(exchange, { state: 2, ended: Date.now() });
    return { ...done, msg: '交换成功' };
  },
};

/*
 * Answers requests about the user's account: sign-in state, balances, profile, linked Tessly and
 * Alipay accounts, and support contacts. A handler takes the account from the visit, combines its
 * fields with state from other modules, and returns `done` with extra fields or `refused` with a
 * message. The handlers in `openEndpoints` must cope with a visit without an account. Tessly links
 * and Alipay submissions live in lazy state, so what one request writes is what later requests
 * read. The helpers at the end turn amounts into yuan and build the blocks of fields that several
 * replies share, also for other modules.
 */
import { filterRows } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, DAY, formatTime, lazyState, type World, yuan } from '../../world';
import { membershipOf } from '../agents/membership';
import { biddingIn } from '../auctions';
import { nationalOf } from '../certification';
import type { Endpoint, OpenEndpoint, Visit } from '../index';
import { factorsOf } from '../security/protection';

/**
 * One submission. Its fields are readonly: a new attempt becomes a new entry and leaves the older
 * ones as they are.
 */
interface Alipay {
  readonly id: number;
  readonly account: string;
  /**
   * The state of the contract for this Alipay account: 1 signed, 2 rejected, 3 waits for the owner's signature, 5 no
   * longer valid.
   */
  readonly state: 1 | 2 | 3 | 5;
  /**
   * The time of submission in milliseconds.
   */
  readonly at: number;
}

/** The Alipay accounts that the user has submitted, newest first. */
const alipaysOf = lazyState((): Alipay[] => {
  // The offsets have to grow down the list, because index 0 counts as the latest submission.
  const at = (days: number) => Date.now() - days * DAY;
  return [
    { id: 1, account: 'tra***@sandbox.example', state: 1, at: at(20) },
    { id: 2, account: '138****0168', state: 2, at: at(41) },
    { id: 3, account: 'old***@sandbox.example', state: 5, at: at(230) },
  ];
});
const ALIPAY_STATES = { 1: '签约成功', 2: '审核失败', 3: '审核通过，等待签约', 5: '' } as const;

/** The account at Tessly, the company that runs the auctions. Empty if the user hasn't linked an account. */
const tesslyOf = lazyState(() => ({ id: '' }));

/** Finds the account by its message token. Without a valid token, returns the account that is signed in, if any. */
const holderOf = ({ messageTokens }: World, xxtoken: string | undefined, { account }: Visit) =>
  messageTokens.holder(xxtoken) ?? account;

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'main/isbd_tsuid': (world, { xxtoken }, visit) => {
    const holder = holderOf(world, xxtoken, visit);
    const id = holder ? tesslyOf(holder).id : '';
    return { ...done, data: id ? 1 : 0, tsuid: id };
  },
  'main/bd_tsuid': (world, { xxtoken, tsuid = '' }, visit) => {
    const holder = holderOf(world, xxtoken, visit);
    if (!holder) return refused('请先登录');
    // Checks only the form of the id: letters, digits and underscores. No Tessly account is looked
    // up.
    if (!/^\w+$/.test(tsuid)) return refused('Tessly账户不存在');
    // Replaces an earlier link without asking. `main/isbd_tsuid` returns the new id from now on.
    tesslyOf(holder).id = tsuid;
    return done;
  },
  /** Returns whether a user is signed in, and the balances of the account. */
  'user_zh/islogin': (_, __, { account }) =>
    account
      ? { ...done, uid: account.uid, zh: account.name, qian: { ...moneyOf(account), jf: account.points } }
      : refused('未登录'),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/app_index': (world, _, { account }) => {
    const { coupons, conversations } = account;
    // `yhqsl` leaves out used coupons and those whose `until` has been reached.
    const data = {
      ...profileOf(account),
      msgsl: conversations.reduce((sum, { unread }) => sum + unread, 0),
      yhqsl: coupons.filter(({ until, used }) => !used && until > Date.now()).length,
      ymsl: countsOf(world, account),
      kefudz: '',
    };
    return { ...done, data };
  },

  'user_main/u_info': (_, __, { account }) => {
    const factors = factorsOf(account);
    const services = {
      gjisrz: nationalOf(account).isProven ? 1 : 0,
      gjrz_iskq: 1,
      wxrz: factors.hasWechat ? 1 : 0,
      mfabd: factors.hasMfa ? 1 : 0,
      sjdl: account.phoneSignsIn ? 1 : 0,
      dlyz: account.confirmsSignIn ? 1 : 0,
    };
    // The order matters: `profileOf` sets `zh` to the account's name, and the later `zh` replaces
    // it with the email address.
    return { ...done, data: { ...profileOf(account), ...services, zh: account.email, msg: '' } };
  },

  'user_main/index_data': (_, __, { account }) => {
    const manager = { data: { qq: '800168168', sj: '4000168168', xm: '小沙' } };
    return { ...done, data: { ...profileOf(account), zhmc: account.name, hy: 0, isjpdp: '0', kf: manager } };
  },

  'user_zfb/is_bdzfb': (_, __, { account }) => {
    // Only the newest submission counts. A signed account is hidden as soon as a newer submission
    // stands above it.
    const [last] = alipaysOf(account);
    return { ...done, data: last ? { zfbzh: last.account, zt: String(last.state), bd: '1' } : null };
  },
  'user_zfb/bdzfb': (world, { zfbzh = '', editzfb }, { account }) => {
    const all = alipaysOf(account);
    // `editzfb` has to be "1" exactly when the newest submission is signed. After a submission,
    // state 3 is on top, so the next request must come without this flag. A page that shows an
    // outdated state is refused this way.
    if ((all[0]?.state === 1) !== (editzfb === '1')) return refused('签约状态已变化，请刷新后重试');
    // Has to go to the front, since `is_bdzfb` and the check above read index 0.
    all.unshift({ id: world.newId(), account: zfbzh, state: 3, at: Date.now() });
    return { ...done, msg: '提交成功，请按签约指引完成签约' };
  },
  'user_zfb/bdzfb_list': (_, form, { account }) =>
    pageOf(filterRows(alipaysOf(account), form), form, ({ id, account: zfbzh, state, at }) => ({
      id,
      name: account.holder,
      faren: '',
      zjhm: '110***********0011',
      lxtxt: '身份证',
      zfbzh,
      zt: String(state),
      zt_txt: ALIPAY_STATES[state],
      bd: state === 1 ? '1' : '0',
      bd_txt: state === 1 ? '已绑定' : '未绑定',
      sj: formatTime(at),
      qysm: state === 2 ? '支付宝账号与账户所有者不一致' : '',
    })),

  'user_zh/kefu': ({ site }) => {
    // The paths are appended directly, so `site.url` has to end with a slash.
    const codes = { wxewm: `${site.url}pub/img/kf/sha.png`, qqewm: `${site.url}pub/img/kf/qq.png` };
    const usual = { mrdh: '4000168168', mrqq: '800168168' };
    return { ...done, data: { sj: '13800138000', qq: '800168168', xm: '小沙', ...usual, ...codes } };
  },
  'user_zh/get_yue': (_, __, { account }) => {
    const { spent, charged } = turnover(account);
    return { ...done, ...moneyOf(account), xfqian: spent, czqian: charged };
  },
};

/** The account's money in yuan: total, frozen and available. */
export const moneyOf = ({ balance, frozen }: Account) => ({
  zqian: yuan(balance),
  dqian: yuan(frozen),
  kqian: yuan(balance - frozen),
});

/**
 * Callers spread this block first and then add or replace fields.
 */
function profileOf(account: Account) {
  const { uid, name, phone, holder, points, protection } = account;
  const { spent, charged } = turnover(account);
  const { until } = membershipOf(account);
  return {
    ...moneyOf(account),
    xfqian: spent,
    czqian: charged,
    uid,
    zh: name,
    sj: phone,
    rz: holder ? 1 : 0,
    rzxm: holder,
    jf: points,
    baohu: protection === 'on' ? 1 : 0,
    isdl: account.isAgent ? 1 : 0,
    ishy: until ? 1 : 0,
    hydqsj: until ? formatTime(until) : '',
  };
}

/** Returns how much the account has spent and recharged in total, in yuan. */
export function turnover({ movements }: Account) {
  // Outgoing amounts are negative, hence the minus sign for `spent`. Example: amounts of -19900
  // and -5000 add up to -24900, which gives 249 yuan spent. Kind 9, used for transfers within an
  // account group, is in neither list, so such transfers don't change the totals.
  const sum = (kinds: readonly number[]) =>
    movements.reduce((total, { kind, amount }) => total + (kinds.includes(kind) ? amount : 0), 0);
  return { spent: yuan(-sum([2, 3, 4, 6])), charged: yuan(sum([1])) };
}

/**
 * Takes the account as a parameter because a group leader can also request the counts of a member.
 * The counts overlap: a domain on sale that expires soon is in both.
 */
export function countsOf(world: World, account: Account) {
  const domains = world.domainsOf(account);
  const { onSale } = world.offered();
  // One timestamp serves both limits of `jjdq`. A domain that expires in 29 days counts, one that
  // has already expired doesn't.
  const now = Date.now();
  return {
    wdym: domains.length,
    dfk: domains.filter(({ state }) => state === 100).length,
    jjdq: domains.filter(({ expires }) => expires > now && expires < now + 30 * DAY).length,
    csz: domains.filter(({ name }) => onSale.has(name)).length,
    jjz: biddingIn(world, account),
    ydz: [...world.backorders.values()].filter(({ uid, state }) => uid === account.uid && state === 'waiting')
      .length,
  };
}

import { between, filterRows } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, DAY, formatTime, lazyState, yuan } from '../../world';
import type { Endpoint } from '../index';

/** A recharge. The user can request a refund. While `proof` is 9, the payer still has to verify the payment. */
interface Recharge {
  readonly id: number;
  readonly at: number;
  readonly amount: number;
  /**
   * The payment method. To verify a payment, the payer has to follow the official account `follow` in the payment app.
   */
  readonly way: string;
  readonly follow: string;
  /** The state of the refund: a key of `RETURNS`. */
  back: number;
  /** The state of the verification: a key of `PROOFS`. */
  proof: number;
  /** The token of the newest QR code, and how often the app has asked for its result. */
  token: string;
  asked: number;
}

const RETURNS: Readonly<Record<number, string>> = {
  0: '',
  1: '已退回',
  2: '退回失败',
  3: '待审核',
  4: '退回中',
};
const PROOFS: Readonly<Record<number, string>> = {
  0: '',
  1: '已验证',
  2: '已否认',
  3: '已过期',
  9: '待验证',
};

export const rechargesOf = lazyState(({ uid }: Account): Recharge[] => {
  const states = [
    ['支付宝', 0, 9],
    ['微信', 0, 9],
    ['银行汇款', 0, 9],
    ['支付宝', 3, 9],
    ['支付宝', 0, 1],
    ['微信', 0, 0],
    ['支付宝', 3, 0],
    ['微信', 2, 0],
    ['支付宝', 4, 2],
    ['支付宝', 1, 3],
  ] as const;
  return states.map(([way, back, proof], i) => ({
    id: uid * 100 + i,
    at: Date.now() - (i * 0.9 + 0.1) * DAY,
    amount: (i + 1) * 50_000 + (i === 1 ? 50 : 0),
    way,
    follow: way === '微信' ? '澜川网服务' : '澜川网安全中心',
    back,
    proof,
    token: '',
    asked: 0,
  }));
});

const row = (recharge: Recharge, { uid, holder }: Account) => {
  const { id, at, amount, way, follow, back, proof } = recharge;
  const daysLeft = Math.ceil((at + 3 * DAY - Date.now()) / DAY);
  const waits = proof === 9;
  return {
    id,
    uid,
    sm: `${way}充值`,
    did: `CZ${id}`,
    qian: yuan(amount),
    sj: formatTime(at),
    tui_zt: back,
    tui_zttxt: waits && back ? '退回处理中，<a lay-event="chakan">查看充值</a>' : RETURNS[back],
    tui_sm: back === 2 ? '原支付账户已注销，无法原路退回。' : '',
    tui_sj: back ? formatTime(at + DAY / 2) : '',
    yz_zt: proof,
    yz_zttxt: PROOFS[proof],
    yz_sysj: String(Math.max(0, daysLeft)),
    wbxm: way === '银行汇款' ? [holder, '蓝海'] : [],
    sm2: way,
    sm3: follow,
    pt: way,
    lb2: [{ 方式: `${way} ${yuan(amount)}元` }],
    pttxt: way,
    sl: 1,
  };
};

const found = (account: Account, id = '') => rechargesOf(account).find((each) => String(each.id) === id);

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/cztui_list': (_, form, { account }) => {
    const own = rechargesOf(account).filter(({ proof }) => proof !== 9);
    const rows = filterRows(own, form, { sj: between(({ at }) => at) });
    return pageOf(rows, form, (each) => row(each, account));
  },

  'user_main/czyz_list': (_, form, { account }) => {
    const own = rechargesOf(account).filter(({ proof }) => proof !== 0);
    const rows = filterRows(own, form, { sj: between(({ at }) => at) });
    return pageOf(rows, form, (each) => row(each, account));
  },

  'user_main/cztui_sq': (_, { id }, { account }) => {
    const recharge = found(account, id);
    if (!recharge || ![0, 2].includes(recharge.back)) return refused('该充值已申请退回，请勿重复提交');
    recharge.back = 3;
    return { ...done, msg: '申请成功，请等待财务处理' };
  },

  'user_main/cztui_sqqx': (_, { id }, { account }) => {
    const recharge = found(account, id);
    if (recharge?.back !== 3) return refused('该申请已无法取消');
    recharge.back = 0;
    return { ...done, msg: '已取消退回' };
  },

  'user_main/czyz_ewm': (world, { id, lx }, { account }) => {
    const recharge = found(account, id);
    if (recharge?.proof !== 9 || lx !== `${recharge.way}充值`) return refused('该充值无需验证');
    Object.assign(recharge, { token: `proof-${world.newId()}`, asked: 0 });
    const text = `${world.site.url}follow.html?token=${recharge.token}`;
    return { ...done, lianjie: '1', data: { img_url: text, url: text, token: recharge.token, yztext: '' } };
  },

  /**
   * Returns the state of the verification. The state advances with each request: not scanned (two replies), 9 scanned
   * (two replies), 10 face check, 1 verified.
   */
  'user_main/czyz_ewm_sao': (_, { token }, { account }) => {
    const recharge = rechargesOf(account).find((each) => each.token && each.token === token);
    if (!recharge) return refused('二维码已失效');
    const steps = [0, 0, 9, 9, 10, 1];
    const step = recharge.proof === 9 ? steps[Math.min(recharge.asked++, 5)]! : recharge.proof;
    if (step === 1) recharge.proof = 1;
    return step ? { ...done, data: String(step) } : refused('等待扫码', 0);
  },
};

import { randomUUID } from 'node:crypto';
import { AUTHENTICATOR_SECRET, isAuthenticatorCode } from '../../authenticator';
import { done, type Form, refused } from '../../reply';
import { type Account, CODE, lazyState } from '../../world';
import type { Endpoint } from '../index';

/** The server's name for the operation that unlocks operation protection. */
const LIFT = 'jiebh';

/** The methods that the user has set up to prove their identity. The password isn't included. */
export const factorsOf = lazyState(() => ({
  /** The methods that unlock operation protection: keys of `WAYS`. All of them are needed. */
  ways: ['sjyzm'],
  question: '',
  answer: '',
  hasMfa: false,
  /** The token for binding an authenticator. It can be used once. */
  mfaToken: '',
  hasWechat: false,
  /** The token of the newest WeChat QR code, and when the server created it. */
  wechatCode: { token: '', at: 0 },
}));

const hidden = (phone: string) => phone.replace(/^(\d{3})\d+(\d{4})$/, '$1****$2');

interface Way {
  readonly lx: string;
  readonly mc: string;
  /** Returns what the user has set up for this method. Empty if nothing is set up. */
  readonly setUp: (account: Account) => string;
  readonly rows: (account: Account) => readonly object[];
  readonly proves: (account: Account, form: Form) => boolean;
}

const WAYS: Readonly<Record<string, Way>> = {
  mbwt: {
    lx: 'mb',
    mc: '密保问题',
    setUp: (account) => factorsOf(account).question,
    rows: (account) => [
      { name: '您的问题', val: factorsOf(account).question, input: '' },
      { name: '您的答案', val: '请输入密保答案', input: 'mmbhda' },
    ],
    proves: (account, { mmbhda }) => mmbhda === factorsOf(account).answer,
  },
  sjyzm: {
    lx: 'sj',
    mc: '手机验证码',
    setUp: ({ phone }) => hidden(phone),
    rows: ({ phone }) => [
      { name: '认证手机号', val: hidden(phone), input: '' },
      {
        name: '手机验证码',
        val: '请输入手机验证码',
        input: 'yzm',
        url: { type: 'yzm', name: '获取验证码', url: 'user_baohu/send_yzm' },
      },
    ],
    proves: (_, { yzm }) => yzm === CODE,
  },
  lbyzm: {
    lx: 'lb',
    mc: 'MFA动态码',
    setUp: (account) => (factorsOf(account).hasMfa ? '已绑定' : ''),
    rows: () => [{ name: 'MFA验证码', val: '请输入6位动态码', input: 'lb_yzm' }],
    proves: (_, { lb_yzm }) => isAuthenticatorCode(lb_yzm),
  },
};

/** The form with which the user unlocks operation protection. */
export const unlockForm = (account: Account) => {
  const { quickKey, uid } = account;
  const { ways } = factorsOf(account);
  return {
    aqfs: quickKey ? [...ways, 'appyz'] : ways,
    ...(quickKey && { appyz: { token: `unlock-${uid}`, cz: LIFT } }),
    wsxx: '1',
    data: ways.flatMap((way) => WAYS[way]!.rows(account)),
  };
};

/** The WeChat QR code counts as scanned after `scanned` ms, and expires after `over` ms. */
const WECHAT_MS = { scanned: 8000, over: 120_000 };

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Apps call this before a protected operation. While operation protection is on, `Demands` refuses the request. */
  'main/if_mmbh': () => done,

  /**
   * Lists the methods for operation protection. The reply code is 1 if the protection is set up and unlocked, and 2 if
   * the user has to choose methods. While the protection is on, requests without `edit` are refused.
   */
  'user_baohu/mmbh': (_, { edit }, { account }) => {
    if (account.protection === 'on' && !edit) return { ...refused('操作保护已开启'), ...unlockForm(account) };
    const { ways } = factorsOf(account);
    const data = Object.entries(WAYS).map(([cs, { lx, mc, setUp }]) => {
      const title = setUp(account);
      const isChosen = account.protection !== 'unset' && ways.includes(cs);
      return { lx, mc, cs, title, bdzt: title ? '1' : '0', zt: isChosen ? '1' : '0' };
    });
    const wsxx = account.email ? '1' : '0';
    return { ...done, wsxx, code: edit || account.protection === 'unset' ? 2 : 1, data };
  },

  'user_baohu/send_yzm': () => ({ ...done, msg: '短信发送成功' }),

  'user_baohu/close_baohu': (_, form, { account }) => {
    const wrong = factorsOf(account).ways.find((way) => !WAYS[way]!.proves(account, form));
    if (wrong) return refused(wrong === 'mbwt' ? '密保答案错误' : '验证码错误');
    account.protection = 'off';
    return { ...done, msg: '操作保护已解除' };
  },

  'user_baohu/open_baohu': (_, __, { account }) => {
    account.protection = 'on';
    return { ...done, msg: '操作保护已开启' };
  },

  'user_baohu/set_baohu': (_, { aqfs = '' }, { account }) => {
    const ways = aqfs.split(',');
    if (ways.some((way) => !WAYS[way]?.setUp(account))) return refused('请选择保护方式');
    factorsOf(account).ways = ways;
    account.protection = 'on';
    return { ...done, msg: '设置成功' };
  },

  'user_main/get_mbwt': () => ({
    ...done,
    wt_list: ['您母亲的姓名是？', '您小学班主任的名字是？', '您的出生地是？'],
  }),
  'user_main/sz_mbwtda': (_, { mmbhwt = '', mmbhwt2 = '', mmbhda = '' }, { account }) => {
    const question = mmbhwt === 'qt' ? mmbhwt2 : mmbhwt;
    if (!question || !mmbhda) return refused('请填写密保问题和答案');
    Object.assign(factorsOf(account), { question, answer: mmbhda });
    return { ...done, msg: '密保设置成功' };
  },

  'user_main/get_mfa': ({ site }, _, { account }) => {
    const factors = factorsOf(account);
    factors.mfaToken = randomUUID();
    const secret = AUTHENTICATOR_SECRET;
    const data = {
      token: factors.mfaToken,
      secret,
      url: `otpauth://totp/${site.scheme}:${account.name}?secret=${secret}&issuer=${site.scheme}`,
      sjhmif: account.phone ? '1' : '0',
      sjhm: hidden(account.phone),
      emailif: account.email ? '1' : '0',
      email: account.email,
    };
    return { ...done, isbd: factors.hasMfa ? 1 : 0, count: factors.hasMfa ? 1 : 0, data };
  },
  'user_main/mfa_send_sms': (_, { yztoken }, { account }) =>
    yztoken === factorsOf(account).mfaToken ? { ...done, msg: '验证码已发送' } : refused('请刷新后重试'),
  'user_main/bd_mfa': (_, { fs, yztoken, sjyzm, yzm }, { account }) => {
    const factors = factorsOf(account);
    if (!yztoken || yztoken !== factors.mfaToken || fs !== (factors.hasMfa ? '1' : '0'))
      return refused('请刷新后重试');
    if (!isAuthenticatorCode(yzm)) return refused('动态码错误');
    if (sjyzm && sjyzm !== CODE) return refused('验证码错误');
    Object.assign(factors, { hasMfa: true, mfaToken: '' });
    return { ...done, msg: 'MFA验证绑定成功' };
  },

  'user_wxrz/renzhengwx_ewm': ({ site }, _, { account }) => {
    const token = randomUUID();
    factorsOf(account).wechatCode = { token, at: Date.now() };
    return { ...done, data: { img_url: `${site.url}pub/img/wx/${token}.png`, type: 'wx', url: '', token } };
  },
  'user_wxrz/wxrz_issm': (_, { token }, { account }) => {
    const { wechatCode } = factorsOf(account);
    const age = Date.now() - wechatCode.at;
    if (token !== wechatCode.token || age > WECHAT_MS.over) return refused('二维码已过期', -9);
    return age > WECHAT_MS.scanned ? done : refused('未扫码');
  },
  'user_wxrz/renzhengqt_ok': (_, { code }, { account }) => {
    if (code !== CODE) return refused('验证码错误');
    factorsOf(account).hasWechat = true;
    return { ...done, msg: '绑定成功' };
  },
  'user_wxrz/renzhengqt_quxiao': (_, __, { account }) => {
    factorsOf(account).hasWechat = false;
    return { ...done, msg: '已解除' };
  },

  // --- Unlocking by fingerprint. This works on one device only: the last one on which the user has switched it on ---
  'user_appyz/issz_appyz': (_, __, { account }) => ({ ...done, code: account.quickKey ? 1 : 2, cz: LIFT }),
  'user_appyz/sz_apprz': (_, { zt }, { account }) => {
    account.quickKey = zt === '1' ? randomUUID() : '';
    return { ...done, msg: zt === '1' ? '已开启' : '已关闭', data: zt, kvkey: account.quickKey };
  },
  'user_appyz/apprz_jiebh': (world, { token }, { account }) => {
    if (!account.quickKey || token !== world.quickProof(account.quickKey, `unlock-${account.uid}`))
      return refused('验证失败');
    account.protection = 'off';
    return done;
  },

  // --- Face verification, for operations that were refused with the code -300 ---
  'user_srrz/verify_token': (_, { cz = '', metainfo }) =>
    metainfo
      ? { ...done, data: { cz, time: String(Date.now()), certifyid: `face-${cz}` } }
      : refused('缺少设备信息'),
  'user_srrz/verify_result': (_, { cz, time }) => (cz && time ? done : refused('验证已过期，请重新验证')),
};

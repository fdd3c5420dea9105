import { randomUUID } from 'node:crypto';
import { done, refused } from '../reply';
import { type Account, CODE } from '../world';
import type { Endpoint } from './index';

/** The name of the operation. */
const LIFT = 'jiebh';

/** What the app has to ask before the account is unlocked, row by row. */
export const unlockForm = ({ phone, quickKey, uid }: Account) => ({
  aqfs: quickKey ? ['sjyzm', 'appyz'] : ['sjyzm'],
  ...(quickKey && { appyz: { token: `unlock-${uid}`, cz: LIFT } }),
  wsxx: '1',
  data: [
    { name: '认证手机号', val: phone.replace(/^(\d{3})\d+(\d{4})$/, '$1****$2'), input: '' },
    {
      name: '手机验证码',
      val: '请输入手机验证码',
      input: 'yzm',
      url: { type: 'yzm', name: '获取验证码', url: 'user_baohu/send_yzm' },
    },
  ],
});

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Behind it stand the operations that the account's protection guards; see `Demands`. */
  'main/if_mmbh': () => done,

  /** 1 set up and unlocked, 2 not set up, refused while it is on. */
  'user_baohu/mmbh': (_, { edit }, { account }) => {
    if (account.protection === 'on' && !edit) return { ...refused('操作保护已开启'), ...unlockForm(account) };
    return { ...done, wsxx: '1', code: account.protection === 'unset' ? 2 : 1 };
  },

  'user_baohu/send_yzm': () => ({ ...done, msg: '短信发送成功' }),

  'user_baohu/close_baohu': (_, { yzm }, { account }) => {
    if (yzm !== CODE) return refused('验证码错误');
    account.protection = 'off';
    return { ...done, msg: '操作保护已解除' };
  },

  'user_baohu/open_baohu': (_, __, { account }) => {
    account.protection = 'on';
    return { ...done, msg: '操作保护已开启' };
  },

  'user_baohu/set_baohu': (_, { aqfs }, { account }) => {
    if (!aqfs) return refused('请选择保护方式');
    account.protection = 'on';
    return { ...done, msg: '设置成功' };
  },

  // A fingerprint does as well, on the device that has set it up last.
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

  // The owner proves with their face to be there, before an operation that was refused with -300.
  'user_srrz/verify_token': (_, { cz = '', metainfo }) =>
    metainfo
      ? { ...done, data: { cz, time: String(Date.now()), certifyid: `face-${cz}` } }
      : refused('缺少设备信息'),
  'user_srrz/verify_result': (_, { cz, time }) => (cz && time ? done : refused('验证已过期，请重新验证')),
};

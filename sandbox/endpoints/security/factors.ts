import { done, refused } from '../../reply';
import { nationalOf } from '../certification';
import type { Endpoint } from '../index';
import { factorsOf } from './protection';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/tj_gjsfrz': (_, { sfpz, rzsj, ywxlh, yymc }, { account }) => {
    if (!sfpz || !rzsj || !ywxlh || !yymc) return refused('认证信息不完整');
    nationalOf(account).isProven = true;
    return { ...done, msg: '认证成功' };
  },
  /**
   * Returns the user's sign-in methods, and the checks that a sign-in needs in addition, such as a code of the
   * authenticator.
   */
  'user_main/u_zhbd': (_, __, { account }) => {
    const { email, phone, holder, wantsMfa, confirmsSignIn } = account;
    const sf = [...account.fingerprints.values()].map(({ id, device }) => ({
      id: String(id),
      pt: 'zhiwen',
      nickname: device,
    }));
    const flags = { rz: holder ? 1 : 0, mfayz: wantsMfa ? 1 : 0, dlyz: confirmsSignIn ? 1 : 0 };
    return { ...done, data: { email, emailok: 1, sj: phone, ...flags, sf } };
  },
  'user_zh/jia_mfadlyz': (_, { fs }, { account }) => {
    if (fs === '1' && !factorsOf(account).hasMfa) return refused('请先绑定MFA验证');
    account.wantsMfa = fs === '1';
    return done;
  },
  'user_zh/jia_dlyz': (_, { fs }, { account }) => {
    account.confirmsSignIn = fs === '1';
    return { ...done, msg: account.confirmsSignIn ? '登录验证已开启' : '登录验证已关闭' };
  },
};

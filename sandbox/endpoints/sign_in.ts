import { done, type Form, refused } from '../reply';
import { type Account, CODE, type World } from '../world';
import type { OpenEndpoint } from './index';
import { moneyOf } from './user';

export const signIn: Readonly<Record<string, OpenEndpoint>> = {
  /** By password, with `fs` by authenticator ("mfa"), by code to the phone ("yzm") or to the e-mail address ("yxyzm"). */
  'user_zh/p_login': (world, form, visit) => {
    const found = named(world, form.shouji ?? form.re_yx ?? form.zh ?? '');
    const proven = found.filter((account) => proves(account, form));
    const chosen = proven.filter(({ uid }) => !form.uid || form.uid === String(uid));
    if (chosen.length === 0) return refused(form.fs ? '验证码错误' : '账号或密码错误');
    if (chosen.length > 1)
      return { ...refused('请选择要登录的账号', -109), data: chosen.map(({ uid }) => String(uid)) };

    const [account] = chosen as [Account];
    visit.account = account;
    return {
      ...done,
      msg: '登录成功',
      uid: account.uid,
      user: account.email,
      kvapptoken: world.appToken(account),
      suid: '',
      kfappid: '',
      kefudz: '',
    };
  },

  /** Says whether the cookies still sign somebody in. */
  'user_zh/islogin': (_, __, { account }) =>
    account
      ? { ...done, uid: account.uid, zh: account.name, qian: { ...moneyOf(account), jf: account.points } }
      : refused('未登录'),

  'user_zh/getyzm': (_, { shouji }) => (shouji ? { ...done, msg: '短信发送成功' } : refused('请输入手机号')),
  'user_zh/get_yxdlzc_yzm': (_, { email }) =>
    email ? { ...done, msg: '邮件发送成功' } : refused('请输入邮箱'),
};

/** The accounts that go by a sign-in name, an e-mail address, a phone number or an id. */
const named = (world: World, who: string): Account[] =>
  [...world.accounts.values()].filter(({ name, email, phone, uid }) =>
    [name, email, phone, String(uid)].includes(who),
  );

function proves({ password }: Account, { fs, re_mm, mm, mfacode, yzm }: Form): boolean {
  if (fs === 'mfa') return mfacode === CODE;
  if (fs) return yzm === CODE;
  return re_mm === password || mm === 'sandbox';
}

/*
 * Sets or changes the credentials of a signed-in account. The code or the old password is checked
 * first, then the new password, and the account is written last, so a refusal leaves it unchanged.
 */
import { done, refused } from '../../reply';
import { CODE } from '../../world';
import type { Endpoint } from '../index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/setemail_yzm': (_, { email }) =>
    email?.includes('@') ? { ...done, msg: '邮件发送成功' } : refused('请输入正确格式的邮箱！'),
  /** Sets the e-mail address and password of an account that was opened with a phone number. */
  'user_main/setemail': (world, { email = '', code, pass = '', repass, re_yzm }, { account }) => {
    if (!world.pictures.accepts(re_yzm)) return refused('图形验证码错误');
    if (code !== CODE) return refused('邮箱验证码错误');
    // One message covers both cases: seven characters, or a repetition that is missing or
    // different.
    if (pass.length < 8 || pass !== repass) return refused('两次输入的密码不一致，或不足8位');
    Object.assign(account, { email, password: world.digest(pass) });
    return { ...done, msg: '完善信息成功' };
  },
  'user_main/gaipass': (world, { re_y_mm = '', re_mm = '', re_mm2 }, { account }) => {
    // The old password arrives as typed, so it's digested before the comparison.
    if (world.digest(re_y_mm) !== account.password) return refused('原密码错误');
    if (re_mm.length < 8 || re_mm !== re_mm2) return refused('两次输入的密码不一致，或不足8位');
    account.password = world.digest(re_mm);
    return { ...done, msg: '密码修改成功' };
  },
};

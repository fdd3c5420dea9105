/*
 * Signs users in, opens accounts and resets passwords. `p_login` finds accounts with `named`,
 * keeps those that `proves` accepts, and ends in `enter` or in `hold`. A held sign-in waits in
 * `world.heldSignIns` under a random token, and a second `p_login` with this token as `dltoken`
 * completes it. While the token is also in `world.signInsWithoutCode`, that second call is
 * refused.
 */
import { randomUUID } from 'node:crypto';
import { isAuthenticatorCode } from '../../authenticator';
import { done, type Form, refused, type Reply } from '../../reply';
import { type Account, CODE, type World } from '../../world';
import type { OpenEndpoint, Visit } from '../index';
import { signedByFinger } from './fingerprints';

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'user_zh/p_login': (world, form, visit) => {
    const confirmed = world.heldSignIns.get(form.dltoken ?? '');
    if (confirmed) {
      // Refuses without deleting the token, so the app can try again with it later.
      if (world.signInsWithoutCode.has(form.dltoken!)) return refused('请先完成登录验证');
      // Deleted before entering, so a token signs in once.
      world.heldSignIns.delete(form.dltoken!);
      return enter(world, confirmed, visit);
    }
    const proven = named(world, form).filter((account) => proves(world, account, form));
    const allowed = proven.filter(({ phoneSignsIn }) => phoneSignsIn || form.fs !== 'yzm');
    // Several accounts can share a phone number and a code. The reply -109 then lists their ids,
    // and the app repeats the form with one of them as `uid`.
    const selected = allowed.filter(({ uid }) => !form.uid || form.uid === String(uid));
    // Has to come before the check of `selected`, which is empty in this case too and would give
    // the general message instead of the real reason.
    if (proven.length > 0 && allowed.length === 0) return refused('该账户未开启短信登录');
    if (selected.length === 0) return refused(form.fs ? '验证失败，请重试' : '账号或密码错误');
    if (selected.length > 1)
      return { ...refused('请选择要登录的账号', -109), data: selected.map(({ uid }) => String(uid)) };
    const [account] = selected as [Account];
    const isByCode = ['mfa', 'yzm', 'yxyzm'].includes(form.fs ?? '');
    // The three methods by code skip the extra confirmation. A password or `sf` is held if the
    // account asks for confirmation or an authenticator.
    const needsMore = !isByCode && (account.confirmsSignIn || account.wantsMfa);
    return needsMore ? hold(world, account) : enter(world, account, visit);
  },

  'user_zh/getyzm': (world, { shouji, token }) => {
    if (!world.captcha.accepts(token)) return refused('请滑动验证！', -113);
    return shouji ? { ...done, msg: '短信发送成功' } : refused('请输入手机号');
  },
  'user_zh/get_yxdlzc_yzm': (world, { email, token }) => {
    if (!world.captcha.accepts(token)) return refused('请滑动验证！', -113);
    return email ? { ...done, msg: '邮件发送成功' } : refused('请输入邮箱');
  },

  'user_zh/p_reg': (world, { token, re_yx = '', re_mm = '', re_mm2, re_sj = '' }) => {
    if (!world.captcha.accepts(token)) return refused('请滑动验证！');
    if (!re_yx.includes('@')) return refused('请输入正确格式的邮箱！');
    if (re_mm.length < 8 || re_mm !== re_mm2) return refused('两次输入的密码不一致，或不足8位');
    // `named` also compares sign-in names, phone numbers and ids, so an address that serves as
    // another account's sign-in name counts as taken.
    if (named(world, { re_yx }).length > 0) return refused('该邮箱已注册');
    world.openAccount(re_yx, re_mm, re_sj);
    return { ...done, msg: '注册成功' };
  },

  /** Resets a password. Step 1 sends a code to the e-mail address. Step 2 takes this code and the new password. */
  'user_zh/p_getpass': (world, { step, re_yx = '', re_yzm, re_zhyzm, re_mm = '', re_mm2 }) => {
    // Both steps pass this check, so step 2 needs an accepted picture code again.
    if (!world.pictures.accepts(re_yzm)) return refused('图形验证码错误');
    const found = named(world, { re_yx });
    if (found.length === 0) return refused('该邮箱未注册');
    if (step === '1') return { ...done, msg: '验证码已发送到您的邮箱' };
    if (re_zhyzm !== CODE) return refused('邮箱验证码错误');
    if (re_mm.length < 8 || re_mm !== re_mm2) return refused('两次输入的密码不一致，或不足8位');
    // Accounts that share the address all get the new password.
    for (const account of found) account.password = world.digest(re_mm);
    return { ...done, msg: '密码已重置' };
  },
};

const isIdentity = ({ bs }: Form): boolean => bs === 'gjsfrz';

/**
 * Finds accounts by sign-in name, e-mail address, phone number or id. For a sign-in with the national identity service,
 * returns all accounts with a certified owner.
 */
function named(world: World, form: Form): Account[] {
  // `??` passes over missing fields only: an empty `shouji` is still chosen before `re_yx`.
  const who = form.shouji ?? form.re_yx ?? form.uid;
  if (!who && isIdentity(form)) return [...world.accounts.values()].filter(({ holder }) => holder);
  // An empty name would otherwise match accounts whose phone number or e-mail address is empty.
  if (!who) return [];
  return [...world.accounts.values()].filter((account) =>
    [account.name, account.email, account.phone, String(account.uid)].includes(who),
  );
}

/**
 * Whether the form proves that the user owns the account. `fs` is the method: authenticator, SMS code, e-mail code, or
 * `sf` for the national identity service and fingerprints. Without `fs`, the method is the password.
 */
function proves(world: World, account: Account, form: Form): boolean {
  switch (form.fs ?? '') {
    case 'mfa':
      return isAuthenticatorCode(form.mfacode);
    case 'yzm':
    case 'yxyzm':
      return form.yzm === CODE;
    case 'sf':
      if (isIdentity(form)) return !!(form.sfpz && form.rzsj && form.ywxlh && form.yymc);
      return signedByFinger(world, account, form);
    default:
      // Compared as sent. `p_getpass` stores a digest, so after a reset the form has to carry the
      // digest here, not the typed password.
      return form.re_mm === account.password;
  }
}

function hold(world: World, account: Account): Reply {
  const token = randomUUID();
  world.heldSignIns.set(token, account);
  // Marks the token as still lacking the authenticator code. An account that only confirms
  // sign-ins isn't marked, so its next `p_login` with the token enters.
  if (account.wantsMfa) world.signInsWithoutCode.add(token);
  const page = `${world.site.url}user/dlyz.html?dltoken=${token}`;
  return { ...refused('请完成登录验证', -10), tc: `为了您的账户安全，请<a href="${page}">点此完成验证</a>` };
}

function enter(world: World, account: Account, visit: Visit): Reply {
  visit.account = account;
  const ids = { uid: account.uid, user: account.email, suid: `s${account.uid}`, kfappid: 'sandbox' };
  return { ...done, msg: '登录成功', ...ids, kvapptoken: world.appToken(account), kefudz: '' };
}

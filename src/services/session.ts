import { logout } from '#/api/messages/account';
import type { RespLogin } from '#/api/sign_in/sign_in';
import { Failure } from '#/base/failure';
import { LOG } from '#/base/log';
import { t } from '#/base/texts';
import { accountLeft } from '#/base/topics';
import { open, toReplaceAllNamed } from '#/navigation';
import { halfAutoLogin } from '#/network/half_auto_login';
import { session } from '#/network/road';
import { wsClient } from '#/network/socket';
import { signIn as signInPage } from '#/pages/sign_in/routes';
import { tab } from '#/pages/start/routes';
import { KVStorage, LoginUidDao, LoginUserDao } from '#/storage';
import { toast } from '#/ui';
import { dialogQueue } from './account_popups';
import { inSession, user } from './user';

/** What is kept on the device for the next time. Without it, what is known of the account stays. */
export type Typed = LoginUserDao.SignIn['typed'];

const TAB_READY_MS = 300;

/** Finishes a sign-in on the device, and answers the user id. */
export async function successLogin({ user: email, ...ids }: RespLogin, typed: Typed): Promise<string> {
  const uid = ids.uid || (await uidOfSession());
  if (uid === 0) {
    await handleLogout();
    toast(t('登录失败，请重试！'));
    throw new Failure();
  }
  LOG(`用户${uid}登录成功`);
  halfAutoLogin.reset();
  dialogQueue.pause();
  dialogQueue.reset();
  try {
    const userId = String(uid);
    const last = await inSession(LoginUserDao.getCurrentLoginUser());
    if (last?.user_id !== userId) accountLeft.send();
    void logout(); // of the messages, where the last account may still be signed in
    const { kvapptoken: appMsgToken, suid, kfappid } = ids;
    await inSession(LoginUserDao.add({ userId, email, appMsgToken, suid, kfappid, typed }));
    await inSession(LoginUidDao.update(userId));
    void KVStorage.setBool('is_manual_logout', false);
    await user.setLogin();
    // The pages need not wait for these.
    void wsClient.socketLogin().then((signedIn) => (signedIn ? wsClient.notifyUnReadCount() : undefined));
    void user.updateUserInfo({ login: true });
    void user.updateAccountInfo();
    return userId;
  } finally {
    setTimeout(() => dialogQueue.resume(), TAB_READY_MS);
  }
}

/** Some answers let the user in without saying who it is; then the session knows. */
async function uidOfSession(): Promise<number> {
  if (!(await user.isUserLogin())) return 0;
  await user.updateUserInfo({ login: true });
  return user.userInfo?.uid ?? 0;
}

/** Signs out on this device, whatever fails on the way. By hand it also leaves all pages, which show what the account has. */
export async function handleLogout({ isManual = false } = {}): Promise<void> {
  LOG(`用户退出登录 isManual=${isManual}`);
  wsClient.clearRecoveryFailureState();
  void logout();
  const cleared = Promise.all([session.clear(), user.clearInfo()]);
  if (isManual) {
    halfAutoLogin.updateState('manualLogout');
    void KVStorage.setBool('is_manual_logout', true);
    accountLeft.send();
    toReplaceAllNamed(tab);
    void open(signInPage);
  }
  await cleared;
}

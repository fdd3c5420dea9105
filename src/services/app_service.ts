import { doNameLogin, RespLogin } from '#/api/user/sign_in';
import { logout } from '#/api/ws/state';
import { Failure, Interrupted } from '#/base/failure';
import { LOG } from '#/base/log';
import { t } from '#/base/texts';
import { accountLeft, signedOut } from '#/base/topics';
import { open, stack, toReplaceAllNamed } from '#/navigation';
import { halfAutoLogin } from '#/network/half_auto_login';
import { ChooseAccountException, Refused } from '#/network/request';
import { session } from '#/network/road';
import { wsClient } from '#/network/socket';
import { signIn as signInPage } from '#/pages/sign/routes';
import { tab } from '#/pages/tab/routes';
import { KVStorage, LoginUidDao, LoginUserDao, rememberedCredential } from '#/storage';
import { askAccount, tell, toast } from '#/ui';
import { dialogQueue } from './handler_dialogs';
import { inSession, user } from './user_info_service';

/** Sends what proves the user; the account is the one that they chose of several. */
type Prove = (account?: string) => Promise<RespLogin>;
/** What of it is kept on the device for the next time. Without it, what is known of the account stays. */
export type Typed = LoginUserDao.SignIn['typed'];

/** The last attempt by hand. */
let byHand: Promise<unknown> | undefined;

/** Every way to sign in by hand ends here, and then with the first page of the app. */
export async function signIn(prove: Prove, typed?: Typed): Promise<void> {
  halfAutoLogin.markManualLogin();
  const attempt = proven(prove, typed);
  byHand = attempt.catch(() => undefined);
  await successLogin(...(await attempt));
  toReplaceAllNamed(tab);
}

/** Signs in again by what the device remembers. The pages stay if it is the same account. */
async function toAutoSign(account: string, rePwd: string, userId: string): Promise<void> {
  if (halfAutoLogin.blocked) return LOG(`阻止半自动登录，当前状态: ${halfAutoLogin.state}`);
  try {
    const typed = { account, rePwd, remember: true };
    const [reply, kept] = await proven((chosen = account) => doNameLogin(chosen, rePwd), typed);
    await successLogin(reply, kept);
    if (String(reply.uid) !== userId) toReplaceAllNamed(tab);
  } catch (error) {
    if (!(error instanceof Failure)) throw error;
    // Trying on and on would lock the account.
    if (error instanceof Refused) halfAutoLogin.stop();
  }
}

const NEEDS_CONFIRMING = -10;
let held: { readonly typed: Typed } | undefined;

/** What was typed for the sign-in that waits until the user has confirmed it on a web page; once, and for the last one only. */
export function takeHeldSignIn(): { readonly typed: Typed } | undefined {
  const taken = held;
  held = undefined;
  return taken;
}

async function proven(prove: Prove, typed: Typed, account?: string): Promise<[RespLogin, Typed]> {
  held = undefined;
  try {
    return [await prove(account), account && typed ? { ...typed, account } : typed];
  } catch (error) {
    if (error instanceof ChooseAccountException) {
      toast(t('请选择要登陆的账户'));
      const chosen = await askAccount(error.list, t('选择账号登陆'));
      if (chosen) return proven(prove, typed, chosen);
      throw new Interrupted();
    }
    if (error instanceof Refused && error.reply.code === NEEDS_CONFIRMING) {
      held = { typed };
      void tell(RespLogin.of(error.reply.json).tc, {
        title: t('登录验证'),
        ok: t('取消'),
        closesOnLink: true,
        onOk: () => halfAutoLogin.markCanceled(),
      });
    }
    throw error;
  }
}

const TAB_READY_MS = 300;

/** Takes over who the server has let in, and answers their user id. */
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
    void wsClient.socketLogin();
    void user.updateUserInfo({ login: true });
    void user.updateAccountInfo();
    return userId;
  } finally {
    setTimeout(() => dialogQueue.resume(), TAB_READY_MS);
  }
}

/** An answer that doesn't say who it has let in may still have done so. */
async function uidOfSession(): Promise<number> {
  if (!(await user.isUserLogin())) return 0;
  await user.updateUserInfo({ login: true });
  return user.userInfo?.uid ?? 0;
}

/** Signs out on this device, whatever fails on the way. By hand it also leaves the account's pages. */
export async function handleLogout({ isManual = false } = {}): Promise<void> {
  LOG(`用户退出登录 isManual=${isManual}`);
  wsClient.clearRecoveryFailureState();
  void logout();
  const cleared = Promise.all([session.clear(), user.clearInfo()]);
  if (isManual) {
    halfAutoLogin.markManualLogout();
    void KVStorage.setBool('is_manual_logout', true);
    accountLeft.send();
    void open(signInPage);
    stack.close(({ path }) => path.startsWith('/app/user'));
  }
  await cleared;
}

/** The server has forgotten the session: signs out, and in again if the user asked to be remembered. */
export async function handleApiTokenError(): Promise<void> {
  const { number } = session;
  await byHand;
  if (number !== session.number) return; // the user has been quicker
  signedOut.send();
  await handleLogout();
  const last = await LoginUserDao.getLastLoginUser();
  const rePwd = last?.is_remember === '1' && (await rememberedCredential(last.user_id));
  if (last?.account && rePwd) await toAutoSign(last.account, rePwd, last.user_id);
  else halfAutoLogin.markManualLogout();
}

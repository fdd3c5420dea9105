import { signOutOfMessages } from '#/api/messages/account';
import type { SignInAnswer } from '#/api/sign_in/sign_in';
import { Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { accountChanged } from '#/base/topics';
import { open, resetTo } from '#/navigation';
import { session } from '#/network/client';
import { silentSignIn } from '#/network/silent_sign_in';
import { socketClient } from '#/network/socket';
import { signIn as signInPage } from '#/pages/sign_in/routes';
import { tab } from '#/pages/start/routes';
import { HostError } from '#/platform/host';
import { currentAccount, knownAccounts, preferences } from '#/storage';
import { toast } from '#/ui';
import { accountPopups } from './account_popups';
import { inSession, user } from './user';

/** What is kept on the device for the next time. Without it, what is known of the account stays. */
export type RememberedSignIn = knownAccounts.KnownSignIn['typed'];

const TAB_READY_MS = 300;

/** Finishes a sign-in on the device, and answers the user id. */
export async function finishSignIn(
  { user: email, ...ids }: SignInAnswer,
  typed: RememberedSignIn,
): Promise<string> {
  const last = await inSession(knownAccounts.getCurrentAccount().catch(() => undefined));
  const uid = ids.uid || (await uidOfSession());
  if (uid === 0) {
    await signOut();
    toast(t('登录失败，请重试！'));
    throw new Failure();
  }
  log(`用户${uid}登录成功`);
  silentSignIn.reset();
  accountPopups.pause();
  accountPopups.reset();
  try {
    const userId = String(uid);
    if (last?.user_id !== userId) accountChanged.publish();
    void signOutOfMessages(); // of the messages, where the last account may still be signed in
    const { kvapptoken: appMsgToken, suid, kfappid } = ids;
    await keep({ userId, email, appMsgToken, suid, kfappid, typed });
    void preferences.setBool('is_manual_logout', false);
    await user.setSignedIn();
    void knownAccounts.forgetRemoved(); // who was signed in before may be one
    // The pages need not wait for these.
    void socketClient
      .socketLogin()
      .then((signedIn) => (signedIn ? socketClient.requestUnreadCount() : undefined));
    void user.refreshOverview({ login: true });
    void user.refreshSummary();
    return userId;
  } finally {
    setTimeout(() => accountPopups.resume(), TAB_READY_MS);
  }
}

/** Stores the sign-in. Where the device can't, it holds until the app ends: the server has let the user in. */
async function keep(signIn: knownAccounts.KnownSignIn): Promise<void> {
  let isKept = false;
  try {
    // In this order: who ends the app in between comes back as nobody else.
    await inSession(currentAccount.update(signIn.userId));
    isKept = await inSession(knownAccounts.add(signIn));
  } catch (error) {
    if (!(error instanceof HostError)) throw error;
    log(error, 'error');
    isKept = session.isPersistent = false;
    knownAccounts.keepInMemory(signIn);
  }
  if (!isKept) toast(t('此设备无法保存登录信息，下次可能需要重新登录'));
}

/** Some answers let the user in without saying who it is; then the session knows. */
async function uidOfSession(): Promise<number> {
  if (!(await user.checkSignedIn())) return 0;
  await user.refreshOverview({ login: true });
  return user.overview?.uid ?? 0;
}

/** Signs out on this device, whatever fails on the way. By hand it also leaves all pages, which show what the account has. */
export async function signOut({ isManual = false } = {}): Promise<void> {
  log(`用户退出登录 isManual=${isManual}`);
  socketClient.forgetFailures();
  void signOutOfMessages();
  const cleared = Promise.all([session.clear(), user.forget()]);
  let staysOut: boolean | Promise<boolean> = true;
  if (isManual) {
    silentSignIn.updateState('manualLogout');
    staysOut = preferences.setBool('is_manual_logout', true);
    accountChanged.publish();
    resetTo(tab);
    void open(signInPage);
  }
  await cleared;
  if (!(await staysOut)) toast(t('此设备无法保存退出状态，下次打开时可能仍是登录状态'));
  await knownAccounts.forgetRemoved();
}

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

/**
 * The data that the device stores for the next sign-in. If it is undefined, the device keeps the data that it has
 * already stored.
 */
export type RememberedSignIn = knownAccounts.KnownSignIn['typed'];

/** Completes a sign-in on the device, and returns the user id. */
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
  accountPopups.reset();
  const userId = String(uid);
  if (last?.user_id !== userId) accountChanged.publish();
  void signOutOfMessages(); // the previous account may still be signed in to the message server
  const { kvapptoken: appMsgToken, suid, kfappid } = ids;
  await keep({ userId, email, appMsgToken, suid, kfappid, typed });
  void preferences.remove('biometry_has_rested');
  void preferences.remove('refused_sign_ins');
  await user.setSignedIn();
  // The pages don't have to wait for the following requests.
  void socketClient.socketLogin();
  void user.refreshOverview({ login: true });
  void user.refreshSummary();
  return userId;
}

/**
 * Stores the sign-in on the device. If the device can't store it, the user stays signed in until the app ends, because
 * the server has already accepted the sign-in.
 */
async function keep(signIn: knownAccounts.KnownSignIn): Promise<void> {
  let isKept = false;
  try {
    // The id first: if the app is killed between the two writes, it must not start as the previous account.
    await inSession(currentAccount.update(signIn.userId));
    isKept = await inSession(knownAccounts.add(signIn));
  } catch (error) {
    if (!(error instanceof HostError)) throw error;
    log(error, 'error');
    isKept = false;
    knownAccounts.keepInMemory(signIn);
    await session.keepInMemory();
  }
  if (!isKept) toast(t('此设备无法保存登录信息，下次可能需要重新登录'));
}

/**
 * Some replies to a sign-in don't contain the user id. In this case, it comes from the account overview. Returns 0 if
 * there is no session.
 */
async function uidOfSession(): Promise<number> {
  if (!(await user.checkSignedIn())) return 0;
  await user.refreshOverview({ login: true });
  return user.overview?.uid ?? 0;
}

/**
 * Signs out on this device, even if a request fails. `isManual` says whether the user has asked for it. If so, all
 * pages close, because they show data of the account.
 */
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
  // If the device can't store that the user has signed out, the stored cookies are deleted. This also prevents an
  // automatic sign-in at the next start.
  if (!(await staysOut) && !(await session.keepInMemory()))
    toast(t('此设备无法保存退出状态，下次打开时可能仍是登录状态'));
}

import { signInByKey } from '#/api/sign_in/fingerprint';
import {
  SignInAnswer,
  signInByEmail,
  signInByPassword,
  signInBySms,
  signInWith,
} from '#/api/sign_in/sign_in';
import { hashPassword } from '#/base/crypto';
import { Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { settings } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { accountChanged, sessionExpired, signedInAgain } from '#/base/topics';
import { COMMON_FIELDS } from '#/base/wire_names';
import { app, isSignInPage, open, resetTo, stack, whileOpen } from '#/navigation';
import { session } from '#/network/client';
import { CHOOSE_ACCOUNT, type ExpiredRequest, VERIFY_SIGN_IN } from '#/network/reply';
import { AccountNotChosen, Refused, type RequestOptions } from '#/network/request';
import { silentSignIn } from '#/network/silent_sign_in';
import { protectionRemove } from '#/pages/security/routes';
import { signIn as signInPage } from '#/pages/sign_in/routes';
import { tab } from '#/pages/start/routes';
import { signInVerify, webview } from '#/pages/web/routes';
import { userInputs } from '#/platform/device';
import { knownAccounts, preferences, rememberedCredential } from '#/storage';
import { askAccount, showAlert, showConfirm, toast } from '#/ui';
import { forgetBiometry } from './biometry';
import type { NationalAuthResult } from './national_identity';
import { finishSignIn, type RememberedSignIn, signOut } from './session';
import { user } from './user';

// Signs users in. This happens when they ask for it, or automatically when their session has expired. The automatic
// sign-in uses the password that is stored on the device.

/**
 * The steps that differ between the ways to sign in, such as by password or by SMS code. `Proof` contains what the user
 * has entered for one attempt. Each step gets this data. The next attempt has a new `Proof`.
 */
interface SignInMethod<Proof> {
  readonly send: (proof: Proof, options: RequestOptions) => Promise<SignInAnswer>;
  /**
   * Returns the data that the device stores for the next sign-in. By default, the device keeps the data that it has
   * already stored.
   */
  readonly keep?: (proof: Proof) => RememberedSignIn;
  /**
   * Called if several accounts match the sign-in, and the user has chosen one of them. Returns the proof for this
   * account. If this function is missing, the user can't choose.
   */
  readonly choose?: (proof: Proof, account: string) => Proof;
  /** The title of the list in which the user chooses an account. There is a default. */
  readonly chooser?: string;
  /** Called when the server refuses the sign-in. The user has already seen the reason. */
  readonly refused?: (proof: Proof, code: number) => unknown;
}

const MAX_REFUSALS = 3;

const kind = <Proof>(own: SignInMethod<Proof>): SignInMethod<Proof> => own;

/** For proofs that are valid only once, such as an SMS code. The device stores the account, but no password. */
const forget = (account = ''): RememberedSignIn => ({ account, passwordHash: '', remember: false });

const password = kind<{ account: string; passwordHash: string; remember: boolean }>({
  send: ({ account, passwordHash }, options) => signInByPassword.with(options)(account, passwordHash),
  keep: (typed) => typed,
  choose: (typed, account) => ({ ...typed, account }),
});

export const signInMethods = {
  password,
  /**
   * The automatic sign-in with the stored password. After a refusal, the app tries it again only at its next start. The
   * reason can be temporary, such as maintenance, but the reply doesn't say so. After `MAX_REFUSALS`, the app stops,
   * because repeated attempts with a wrong password would lock the account.
   */
  remembered: {
    ...password,
    refused: (_: unknown, code: number) => {
      silentSignIn.stop();
      if (code === VERIFY_SIGN_IN || code === CHOOSE_ACCOUNT) return;
      const refusals = Number(preferences.getString('refused_sign_ins')) + 1;
      void preferences.setString('refused_sign_ins', String(refusals));
      if (refusals >= MAX_REFUSALS) void preferences.setBool('is_manual_logout', true);
    },
  },
  /** The code of an authenticator app replaces the password. */
  authenticator: kind<{ account: string; code: string }>({
    send: ({ account, code }, options) =>
      signInByPassword.with(options)(account, hashPassword(code), { fs: 'mfa', mfacode: code }),
    keep: () => forget(),
    choose: (typed, account) => ({ ...typed, account }),
  }),
  emailCode: kind<{ email: string; code: string }>({
    send: ({ email, code }, options) => signInByEmail.with(options)(email, code),
    keep: ({ email }) => forget(email),
  }),
  /** The code can come by SMS or by Telegram. */
  smsCode: kind<{ phone: string; code: string; uid?: string }>({
    send: ({ phone, code, uid }, options) => signInBySms.with(options)(phone, code, uid),
    keep: () => forget(),
    choose: (proof, uid) => ({ ...proof, uid }),
    chooser: '选择登录账号',
  }),
  nationalIdentity: kind<{
    identity: NationalAuthResult;
    uid?: string;
    /** Called if the next attempt can use the same proof of the user's identity. */
    again: () => void;
  }>({
    send: ({ identity: { yymc, ywxlh, sfpz, rzsj }, uid }, options) =>
      signInWith.with(options)({ fs: 'sf', bs: 'gjsfrz', yymc, ywxlh, sfpz, rzsj, uid }),
    choose: (proof, uid) => ({ ...proof, uid }),
    refused: ({ uid, again }, code) => {
      if (!uid && (code === VERIFY_SIGN_IN || code === CHOOSE_ACCOUNT)) again();
    },
  }),
  biometry: kind<Parameters<typeof signInByKey>[0] & { uid: string }>({
    send: (proof, options) => signInByKey.with(options)(proof),
    refused: async ({ uid }, code) => {
      if (code !== VERIFY_SIGN_IN) await forgetBiometry(uid);
    },
  }),
  /**
   * Finishes a sign-in that the user had to confirm on a web page. `params` are the parameters of the link that leads
   * back to the app. `typed` is the data from the first attempt that the device stores for the next sign-in.
   */
  link: kind<{ params: Readonly<Record<string, string>>; typed: RememberedSignIn }>({
    send: ({ params }, options) => signInWith.with({ ...options, loading: '' })(params),
    keep: ({ typed }) => typed,
  }),
};

/** The user's last attempt to sign in. It never rejects. Undefined before the first attempt. */
let byHand: Promise<unknown> | undefined;

/**
 * Signs in when the user asks for it, and then opens the main page. If the session had expired and the same user signs
 * in again, the open pages stay instead. If `signal` is aborted before the server replies, no page opens.
 */
export async function signIn<Proof>(
  by: SignInMethod<Proof>,
  proof: NoInfer<Proof>,
  signal?: AbortSignal,
): Promise<void> {
  log('用户登录中');
  // The user signs in, so the app must not sign in automatically. If an automatic sign-in is already running, it isn't
  // tried again.
  silentSignIn.updateState('cancelled');
  silentSignIn.updateState('manualLogin');
  const attempt = proven(by, proof, { signal });
  byHand = attempt.catch(allowSilentSignIn);
  const entry = await attempt;
  isOpenedByApp = false;
  const userId = await finishSignIn(...entry);
  if (userId === forgotten) goOn();
  else resetTo(tab);
}

/**
 * Called when a sign-in has failed, or when the user has cancelled it. If a user is still signed in, the app may sign them
 * in automatically when their session expires.
 */
function allowSilentSignIn(): void {
  if (user.isSignedIn && !held) silentSignIn.reset();
}

/** The id of the user whose session has expired while their pages are still open. */
let forgotten: string | undefined;
accountChanged.subscribe(() => (forgotten = undefined));

/** Closes the pages of the sign-in. The pages below them stay as they were. */
function goOn(): void {
  const first = stack.entries.findIndex(
    ({ path }) => path.startsWith('/app/sign_') || path === signInVerify.path,
  );
  if (first > 0) stack.backTo(first - 1);
  signedInAgain.publish();
}

/** Whether the last sign-in was automatic. */
let isOpenedByApp = false;

/**
 * Signs the user out whose session has expired, and signs them in again if their password is stored. Returns whether
 * the user is signed in. `number` is the number of the expired session, and `hadUser` says whether a user was signed in.
 */
export async function renewSignIn(
  request: ExpiredRequest,
  { number, hadUser }: { readonly number: number; readonly hadUser: boolean },
): Promise<boolean> {
  await byHand;
  if (number !== session.number) return user.isSignedIn; // the user has signed in or out in the meantime
  // After an automatic sign-in, the server has rejected the new session at once, before it sent the account overview.
  // Another automatic sign-in could end in the same way, again and again. So the app stops signing in automatically.
  if (isOpenedByApp && !user.overview) silentSignIn.stop();
  sessionExpired.publish();
  await signOut();
  const last = await knownAccounts.getLastAccount();
  if (hadUser) forgotten = last?.user_id;
  const passwordHash = last?.is_remember === '1' && (await rememberedCredential(last.user_id));
  if (last?.account && passwordHash) await signInAgain({ account: last.account, passwordHash }, last.user_id);
  else silentSignIn.updateState('manualLogout');
  const { isCheck, isAwaited } = request; // read only now, because other expired requests may have changed these fields
  // The app doesn't ask for a sign-in if the user wasn't signed in before, and the request only checked the session.
  if (!user.isSignedIn && (hadUser || !isCheck || isAwaited)) void offerSignIn(isAwaited);
  return user.isSignedIn;
}

/** Aborted as soon as the user is signed in again. This closes the dialogs that ask for a sign-in. */
let asking = new AbortController();
signedInAgain.subscribe(() => {
  asking.abort();
  asking = new AbortController();
});

let isOffering = false;
/**
 * The value of `userInputs.count` when the user last declined to sign in. If it is still the same, the user hasn't
 * tapped since then. Undefined if the user hasn't declined.
 */
let declined: number | undefined;
signedInAgain.subscribe(() => (declined = undefined));
accountChanged.subscribe(() => (declined = undefined));

/**
 * Asks the user to sign in. If they decline, the app doesn't ask again until their next tap. But if the user is waiting
 * for the result of a failed request, the app always asks.
 */
async function offerSignIn(isAwaited?: boolean): Promise<void> {
  await sleep(0); // lets other code run first, because it may open the sign-in page itself
  const notSent = t('登录已过期，本次操作未提交！');
  // The app doesn't ask a second time. The first dialog or the sign-in page is still open, or a sign-in waits until the
  // user confirms it on a web page.
  if (isOffering || held || stack.entries.some(isSignInPage))
    return isAwaited ? showAlert(notSent) : undefined;
  if (declined === userInputs.count && !isAwaited) return;
  const question = isAwaited ? notSent : t('请先登录');
  isOffering = true;
  const options = { ok: t('去登录'), signal: asking.signal };
  const agreed = await whileOpen(app, showConfirm)(question, options).finally(() => (isOffering = false));
  declined = userInputs.count;
  if (agreed) {
    stack.close(({ path }) => path === protectionRemove.path); // this form would lie above the sign-in page
    await open(signInPage);
  }
  declined = userInputs.count; // in case the user has left the sign-in page without signing in
}

/** This limit is short, because a tap that needs an account covers the page until the automatic sign-in has ended. */
const SILENT_SIGN_IN_MS = 10_000;

/** Signs in again with the stored password. If it is the same account, the open pages stay. */
async function signInAgain(known: { account: string; passwordHash: string }, userId: string): Promise<void> {
  if (silentSignIn.isBlocked) return log(`阻止半自动登录，当前状态: ${silentSignIn.state}`);
  const { number } = session;
  // If the user signs in or out in the meantime, the app doesn't try again.
  const canRetry = () => !silentSignIn.isBlocked && number === session.number;
  try {
    const options = { canRetry, timeoutMs: SILENT_SIGN_IN_MS };
    const entry = await proven(signInMethods.remembered, { ...known, remember: true }, options);
    isOpenedByApp = true;
    const signedIn = await finishSignIn(...entry);
    if (signedIn === userId) signedInAgain.publish();
    else resetTo(tab);
  } catch (error) {
    if (!(error instanceof Failure)) throw error;
  }
}

let held: { readonly typed: RememberedSignIn } | undefined;

/**
 * Completes a sign-in that the user had to confirm on a web page. That page returns to the app with this link.
 * If no sign-in is waiting for a confirmation, the app first asks the user. Otherwise, a stranger's link could sign
 * them in to the stranger's account.
 */
export async function signInByLink(query: Iterable<readonly [name: string, value: string]>): Promise<void> {
  const waiting = held;
  held = undefined;
  const question = t('有链接请求在此设备上登录账户，若非您本人操作请取消。');
  if (!waiting && !(await whileOpen(app, showConfirm)(question, { ok: t('继续登录') }))) return;
  // A link must not change the fields that describe the app itself, such as its version.
  const params = Object.fromEntries([...query].filter(([name]) => !COMMON_FIELDS.has(name)));
  await signIn(signInMethods.link, { params, typed: waiting?.typed });
}

async function proven<Proof>(
  by: SignInMethod<Proof>,
  proof: Proof,
  options: RequestOptions,
): Promise<[SignInAnswer, RememberedSignIn]> {
  held = undefined;
  try {
    return [await by.send(proof, options), by.keep?.(proof)];
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    if (error instanceof AccountNotChosen && by.choose) {
      toast(t('请选择要登陆的账户'));
      const account = await whileOpen(app, askAccount)(error.list, t(by.chooser ?? '选择账号登陆'));
      if (account) return proven(by, by.choose(proof, account), options);
    }
    const { code, json } = error.reply;
    if (code === VERIFY_SIGN_IN) {
      const waiting = (held = { typed: by.keep?.(proof) });
      void confirmOnWeb(SignInAnswer.parse(json).tc).finally(() => {
        if (held !== waiting) return;
        // The user has cancelled the sign-in, so a link can no longer complete it.
        held = undefined;
        allowSilentSignIn();
      });
    }
    await by.refused?.(proof, code);
    throw error;
  }
}

/**
 * Shows a dialog with a link to the web page where the user confirms the sign-in. That page returns to the app with
 * another link. Resolves when the dialog and the web page are closed.
 */
async function confirmOnWeb(text: string): Promise<void> {
  let page: Promise<void> | undefined;
  await showAlert(text, {
    title: t('登录验证'),
    ok: t('取消'),
    closesOnLink: true,
    signal: asking.signal,
    onLink: (link) => {
      const { href: url } = new URL(link, settings.API_URL);
      page = session.whileConfirming(() => open(signInVerify, { url }));
      // All web pages in the app share their cookies. The page for this sign-in must not get the cookies of the current
      // user, so all other web pages are closed.
      stack.close((entry) => entry.path === webview.path);
    },
    onOk: () => silentSignIn.updateState('cancelled'),
  });
  await page;
}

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
import { open, resetTo, stack } from '#/navigation';
import { session } from '#/network/client';
import { CHOOSE_ACCOUNT, type ExpiredRequest, VERIFY_SIGN_IN } from '#/network/reply';
import { AccountNotChosen, Refused, type RequestOptions } from '#/network/request';
import { silentSignIn } from '#/network/silent_sign_in';
import { signIn as signInPage } from '#/pages/sign_in/routes';
import { tab } from '#/pages/start/routes';
import { signInVerify } from '#/pages/web/routes';
import { taps } from '#/platform/device';
import { knownAccounts, preferences, rememberedCredential } from '#/storage';
import { askAccount, showAlert, showConfirm, toast } from '#/ui';
import { forgetBiometry } from './biometry';
import type { NationalAuthResult } from './national_identity';
import { finishSignIn, type RememberedSignIn, signOut } from './session';
import { user } from './user';

/**
 * What sets one way to sign in apart from the others. A `Proof` is all that belongs to one attempt: it goes from step to
 * step, and nothing of it is left for the next one.
 */
interface SignInMethod<Proof> {
  readonly send: (proof: Proof, options: RequestOptions) => Promise<SignInAnswer>;
  /** What the device keeps of it for the next time. Without it, what is known of the account stays. */
  readonly keep?: (proof: Proof) => RememberedSignIn;
  /** The proof for the one that the user has chosen of several accounts; without it there is no choice. */
  readonly choose?: (proof: Proof, account: string) => Proof;
  /** The title of that choice. */
  readonly chooser?: string;
  /** What a refusal does, beside telling the user. */
  readonly refused?: (proof: Proof, code: number) => unknown;
}

const kind = <Proof>(own: SignInMethod<Proof>): SignInMethod<Proof> => own;

/** Of a proof that holds only once, nothing can be remembered. */
const forget = (account = ''): RememberedSignIn => ({ account, passwordHash: '', remember: false });

const password = kind<{ account: string; passwordHash: string; remember: boolean }>({
  send: ({ account, passwordHash }, options) => signInByPassword.with(options)(account, passwordHash),
  keep: (typed) => typed,
  choose: (typed, account) => ({ ...typed, account }),
});

export const signInMethods = {
  password,
  /** The app does so by itself. Trying on and on with an old password, if only at each start, would lock the account. */
  remembered: {
    ...password,
    refused: (_: unknown, code: number) => {
      silentSignIn.stop();
      if (code !== VERIFY_SIGN_IN && code !== CHOOSE_ACCOUNT)
        void preferences.setBool('is_manual_logout', true);
    },
  },
  /** The code of an authenticator in place of the password. */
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
  /** The code may have come by Telegram as well. */
  smsCode: kind<{ phone: string; code: string; uid?: string }>({
    send: ({ phone, code, uid }, options) => signInBySms.with(options)(phone, code, uid),
    keep: () => forget(),
    choose: (proof, uid) => ({ ...proof, uid }),
    chooser: '选择登录账号',
  }),
  nationalIdentity: kind<{
    identity: NationalAuthResult;
    uid?: string;
    /** The same identity will do for the next attempt. */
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
  /** What a link brings from the page on which the user has confirmed a sign-in; `typed` is what that one would keep. */
  link: kind<{ params: Readonly<Record<string, string>>; typed: RememberedSignIn }>({
    send: ({ params }, options) => signInWith.with({ ...options, loading: '' })(params),
    keep: ({ typed }) => typed,
  }),
};

/** The last attempt by hand. */
let byHand: Promise<unknown> | undefined;

/**
 * Signs in as the user wishes, and then shows the first page of the app. Who leaves before the server has answered, which
 * `signal` says, stays where they are.
 */
export async function signIn<Proof>(
  by: SignInMethod<Proof>,
  proof: NoInfer<Proof>,
  signal?: AbortSignal,
): Promise<void> {
  log('用户登录中');
  // The app tries no more by itself, also when it has begun to.
  silentSignIn.updateState('cancelled');
  silentSignIn.updateState('manualLogin');
  const attempt = proven(by, proof, { signal });
  byHand = attempt.catch(() => {
    // Whoever was signed in before still is, and comes back by themselves if the server forgets them.
    if (user.isSignedIn && !held) silentSignIn.reset();
  });
  const entry = await attempt;
  isOpenedByApp = false;
  const userId = await finishSignIn(...entry);
  if (userId === forgotten) goOn();
  else resetTo(tab);
}

/** Whose pages are open still, though the server has forgotten the session. */
let forgotten: string | undefined;
accountChanged.subscribe(() => (forgotten = undefined));

/** Leaves the way to the sign-in: the pages below it stand there as they were. */
function goOn(): void {
  const first = stack.entries.findIndex(
    ({ path }) => path.startsWith('/app/sign_') || path === signInVerify.path,
  );
  if (first > 0) stack.close((_, place) => place >= first);
  signedInAgain.publish();
}

/** Whether the app has signed in by itself last. */
let isOpenedByApp = false;

/** The server has forgotten the session: signs out, and in again if the user asked to be remembered. */
export function renewSignIn(request: ExpiredRequest): Promise<boolean> {
  const back = comeBack(request).finally(() => (user.pendingSignIn = undefined));
  user.pendingSignIn = back;
  return back;
}

async function comeBack(request: ExpiredRequest): Promise<boolean> {
  const { number } = session;
  const hadUser = user.isSignedIn;
  await byHand;
  if (number !== session.number) return user.isSignedIn; // the user has been quicker
  // A server that has forgotten even this before it told of the account would do so without end.
  if (isOpenedByApp && !user.overview) silentSignIn.stop();
  sessionExpired.publish();
  await signOut();
  const last = await knownAccounts.getLastAccount();
  if (hadUser) forgotten = last?.user_id;
  const passwordHash = last?.is_remember === '1' && (await rememberedCredential(last.user_id));
  if (last?.account && passwordHash) await signInAgain({ account: last.account, passwordHash }, last.user_id);
  else silentSignIn.updateState('manualLogout');
  const { isCheck, isAwaited } = request; // only now: others may have joined it
  // Where nobody was signed in, the check alone needs nobody.
  if (!user.isSignedIn && (hadUser || !isCheck || isAwaited)) void offerSignIn(isAwaited);
  return user.isSignedIn;
}

/** Ends what asks for a sign-in, as soon as somebody is signed in. */
let asking = new AbortController();
signedInAgain.subscribe(() => {
  asking.abort();
  asking = new AbortController();
});

let isOffering = false;
/** The number of taps when the user last turned away from it. */
let declined: number | undefined;
signedInAgain.subscribe(() => (declined = undefined));
accountChanged.subscribe(() => (declined = undefined));

/** Leads to the sign-in. Who turns away from that is asked again only once they want something, by a tap. */
async function offerSignIn(isAwaited?: boolean): Promise<void> {
  await sleep(0); // whoever has waited for the session may open the page for that
  const notSent = t('登录已过期，本次操作未提交！');
  // The user is on the way there, or asked to confirm the sign-in that the app has begun.
  if (isOffering || held || stack.entries.some(({ path }) => path === signInPage.path))
    return isAwaited ? showAlert(notSent) : undefined;
  if (declined === taps.count && !isAwaited) return;
  const question = isAwaited ? notSent : t('请先登录');
  isOffering = true;
  const options = { ok: t('去登录'), signal: asking.signal };
  const agreed = await showConfirm(question, options).finally(() => (isOffering = false));
  declined = taps.count;
  if (agreed) await open(signInPage);
  declined = taps.count; // who comes back from there without signing in has turned away as well
}

/** Signs in again by what the device remembers. The pages stay if it is the same account. */
async function signInAgain(known: { account: string; passwordHash: string }, userId: string): Promise<void> {
  if (silentSignIn.isBlocked) return log(`阻止半自动登录，当前状态: ${silentSignIn.state}`);
  const { number } = session;
  // Not once the user does it by hand, or has done it.
  const canRetry = () => !silentSignIn.isBlocked && number === session.number;
  try {
    const entry = await proven(signInMethods.remembered, { ...known, remember: true }, { canRetry });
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
 * Ends a sign-in that the server has held back, with what its web page has put into the link. A stranger's link could put
 * the user into the stranger's account, so without such a sign-in they are asked.
 */
export async function signInByLink(query: Iterable<readonly [name: string, value: string]>): Promise<void> {
  const waiting = held;
  held = undefined;
  const question = t('有链接请求在此设备上登录账户，若非您本人操作请取消。');
  if (!waiting && !(await showConfirm(question, { ok: t('继续登录') }))) return;
  // What the app says of itself is no matter of a link.
  const params = Object.fromEntries([...query].filter(([name]) => !COMMON_FIELDS.has(name)));
  await signIn(signInMethods.link, { params, typed: waiting?.typed });
}

async function proven<Proof>(
  by: SignInMethod<Proof>,
  proof: Proof,
  options: RequestOptions = {},
): Promise<[SignInAnswer, RememberedSignIn]> {
  held = undefined;
  try {
    return [await by.send(proof, options), by.keep?.(proof)];
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    if (error instanceof AccountNotChosen && by.choose) {
      toast(t('请选择要登陆的账户'));
      const account = await askAccount(error.list, t(by.chooser ?? '选择账号登陆'));
      if (account) return proven(by, by.choose(proof, account), options);
    }
    const { code, json } = error.reply;
    if (code === VERIFY_SIGN_IN) {
      const waiting = (held = { typed: by.keep?.(proof) });
      // Who turns away from it wants no link to end it.
      void confirmOnWeb(SignInAnswer.parse(json).tc).finally(() => {
        if (held === waiting) held = undefined;
      });
    }
    await by.refused?.(proof, code);
    throw error;
  }
}

/**
 * Shows the way to the page on which the user confirms the sign-in, which leads back here by a link. Settles when they
 * have left both.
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
    },
    onOk: () => silentSignIn.updateState('cancelled'),
  });
  await page;
}

import {
  type AccountOverview,
  type AccountSummary,
  getAccountOverview,
  getAccountSummary,
  getSignInState,
  unprovenAmount,
} from '#/api/account/account';
import { Cancelled, Failure, ignoreFailure, SessionEnded } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { accountChanged } from '#/base/topics';
import { isSignInPage, open, type Route, stack, whileOpen } from '#/navigation';
import { session } from '#/network/client';
import type { RequestOptions } from '#/network/request';
import { socketClient } from '#/network/socket';
import { certificationAdd } from '#/pages/certification/routes';
import { signIn } from '#/pages/sign_in/routes';
import { derived, state } from '#/state';
import { currentAccount, knownAccounts, preferences } from '#/storage';
import { showConfirm, withLoading } from '#/ui';
import { remindOfUnpaidDomains, remindOfUnprovenRecharge, showOfferNotice } from './account_popups';

/** Waits for `job` and returns its result. Throws `SessionEnded` if the user has signed in or out in the meantime. */
export async function inSession<Result>(job: Promise<Result>): Promise<Result> {
  const { number } = session;
  const result = await job;
  if (number !== session.number) throw new SessionEnded();
  return result;
}

/** Drops replies that arrive after the reply to a newer request. */
class Latest {
  private asked = 0;
  private answered = 0;

  async of<Answer>(question: Promise<Answer>): Promise<Answer> {
    const turn = ++this.asked;
    const answer = await inSession(question);
    if (turn < this.answered) throw new Cancelled();
    this.answered = turn;
    return answer;
  }
}

/** How often a visible page that shows the account reloads it, in milliseconds. */
export const REFRESH_MS = 10_000;

/** Whether a user is signed in, and what the server knows about their account. */
class SignedInUser {
  @state accessor isSignedIn = false;
  /** The overview of the account. Undefined until it has loaded. */
  @state accessor overview: AccountOverview | undefined = undefined;
  /** The account's money. Undefined until it has loaded. */
  @state accessor summary: AccountSummary | undefined = undefined;

  /** The value of `isAgent` when the last session ended. */
  @state private accessor wasAgent = false;
  /**
   * Whether the user is an agent. Stays the same while the app signs in again. Otherwise, the open pages would remove
   * their fields for agents, although the user is typing in them.
   */
  @derived get isAgent(): boolean {
    return this.overview ? this.overview.isdl === 1 : this.wasAgent;
  }

  constructor() {
    accountChanged.subscribe(() => {
      this.overview = undefined;
      this.summary = undefined;
      this.wasAgent = false;
    });
  }

  /** Resolves when an automatic sign-in has succeeded or failed. Undefined if no automatic sign-in is running. */
  pendingSignIn: Promise<unknown> | undefined;
  /** Waits for `pendingSignIn` and shows a loading message. Returns undefined if there is nothing to wait for. */
  waitForSignIn(): Promise<unknown> | undefined {
    const ended = this.pendingSignIn?.catch(() => undefined);
    // A moment later, because a page can open the next one and then close itself at once. The message must be on the page
    // that the user then sees.
    return ended && Promise.resolve().then(() => withLoading(t('加载中...'), ended));
  }

  private readonly checks = new Latest();
  private readonly infos = new Latest();
  private readonly funds = new Latest();

  /** Restores whether the user was signed in when the app last ran. */
  restore(): void {
    this.isSignedIn = preferences.getBool('is_login');
  }

  /** Asks the server whether the user is signed in. If no reply comes, returns false and changes nothing. */
  async checkSignedIn(): Promise<boolean> {
    try {
      const { code, qian } = await this.checks.of(getSignInState());
      if (code < 1) await this.forget();
      else await this.setSignedIn();
      const amount = unprovenAmount(qian);
      if (amount && amount > 0) void remindOfUnprovenRecharge(amount);
      return code >= 1;
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      if (!(error instanceof Cancelled)) log(`登录状态未知: ${error.message}`, 'error');
      return false;
    }
  }

  /**
   * Returns the overview of the account. Loads it first if necessary. An action should set `loading`, which covers the
   * page until the overview has loaded. Otherwise, the user could open another page, and the next dialog of the action
   * would appear there.
   */
  async getOverview({ loading }: Pick<RequestOptions, 'loading'> = {}): Promise<AccountOverview> {
    if (this.overview) return this.overview;
    const load = getAccountOverview.with({ quiet: false, canRetry: true, loading });
    const overview = await inSession(load());
    return (this.overview ??= overview); // a newer reply may have been stored in the meantime
  }

  /**
   * Reloads the overview of the account, and shows reminders and notices. With `login`, the user has just signed in, so
   * the session isn't checked first.
   */
  async refreshOverview({ login = false } = {}): Promise<void> {
    if (!login && !(await this.checkSignedIn())) return;
    try {
      const info = await this.infos.of(getAccountOverview());
      this.overview = info;
      if (info.ymsl && info.ymsl.dfk > 0) void remindOfUnpaidDomains();
      void showOfferNotice();
      const userId = String(info.uid);
      const known = await inSession(knownAccounts.getCurrentAccount());
      if (info.uid === 0 || known?.user_id === userId) return;
      // The device hasn't stored this account. Either an earlier version of the app has signed in, or the app was
      // closed before it could store the account.
      await currentAccount.update(userId);
      if (!(await knownAccounts.findAccount(userId)))
        await knownAccounts.add({ userId, email: info.zh, appMsgToken: '', suid: '', kfappid: '' });
      await socketClient.socketLogin();
    } catch (error) {
      if (!(error instanceof Failure)) log(error, 'error');
    }
  }

  async refreshSummary(): Promise<void> {
    if (!this.isSignedIn) return;
    const answer = await ignoreFailure(this.funds.of(getAccountSummary()));
    if (answer) this.summary = answer.data ?? undefined;
  }

  /** Reloads the overview and the money of the account. Does nothing if no user is signed in. */
  async refresh(): Promise<void> {
    if (this.isSignedIn) await Promise.all([this.refreshOverview(), this.refreshSummary()]);
  }

  /** Called when the server has confirmed that the user is signed in. */
  async setSignedIn(): Promise<void> {
    this.isSignedIn = true;
    if (!preferences.getBool('is_login')) await preferences.setBool('is_login', true);
  }

  /** Called when the user is no longer signed in. */
  async forget(): Promise<void> {
    this.isSignedIn = false;
    this.wasAgent = this.isAgent;
    this.overview = undefined;
    this.summary = undefined;
    if (preferences.getBool('is_login')) await preferences.remove('is_login');
  }
}

export const user = new SignedInUser();

/** Waits until an automatic sign-in has ended. Throws `Cancelled` if the user closes the current page in the meantime. */
async function waitOnPage(): Promise<void> {
  const { page } = stack;
  await user.waitForSignIn();
  if (page?.closeSignal.aborted) throw new Cancelled();
}

/** Opens the sign-in page and throws `Cancelled` if the user isn't signed in. */
export async function requireSignIn(): Promise<void> {
  if (!user.isSignedIn) await waitOnPage();
  if (user.isSignedIn) return;
  if (!stack.page || !isSignInPage(stack.page)) void open(signIn);
  throw new Cancelled();
}

/**
 * Opens the sign-in page if the user isn't signed in, and resolves after they have signed in. Throws `Cancelled` if
 * they don't sign in. The sign-in may close the calling page, so the code after this call must not need that page.
 */
export async function ensureSignedIn(): Promise<void> {
  if (user.pendingSignIn) await waitOnPage();
  if (!user.isSignedIn) await open(signIn);
  if (!user.isSignedIn) throw new Cancelled();
}

/** Opens a page. If the user isn't signed in, they have to sign in first. */
export async function openAfterSignIn<Args>(
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): Promise<void> {
  await ensureSignedIn();
  await open(route, ...args);
}

/** Throws `Cancelled` if the user's identity isn't verified, and offers to verify it. */
export async function requireRealName(): Promise<void> {
  const { page } = stack;
  const { rz } = await user.getOverview({ loading: '' });
  if (rz === 1) return;
  const text = t('当前账号未提交实名认证，或证件已过期，请先完成账户实名认证！');
  if (await whileOpen(page, showConfirm)(text, { cancel: t('暂不认证'), ok: t('前往认证') }))
    void open(certificationAdd, {});
  throw new Cancelled();
}

import {
  type AccountOverview,
  type AccountSummary,
  getAccountOverview,
  getAccountSummary,
  getSignInState,
  unprovenAmount,
} from '#/api/account/account';
import { Cancelled, Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { accountChanged } from '#/base/topics';
import { open, type Route, stack, whileOpen } from '#/navigation';
import { session } from '#/network/client';
import { socketClient } from '#/network/socket';
import { certificationAdd } from '#/pages/certification/routes';
import { signIn } from '#/pages/sign_in/routes';
import { derived, state } from '#/state';
import { currentAccount, knownAccounts, preferences } from '#/storage';
import { showConfirm, withLoading } from '#/ui';
import { remindOfUnpaidDomains, remindOfUnprovenRecharge, showOfferNotice } from './account_popups';

/** Waits for a job, and fails if the user has signed in or out meanwhile. */
export async function inSession<Result>(job: Promise<Result>): Promise<Result> {
  const { number } = session;
  const result = await job;
  if (number !== session.number) throw new Cancelled();
  return result;
}

/** Drops the answers that come after the answer to a later question. */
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

/** Who is signed in, and what the server says of them. Only an answer of the server changes it. */
class SignedInUser {
  @state accessor isSignedIn = false;
  /** The account at a glance; nothing until it has come for the first time. */
  @state accessor overview: AccountOverview | undefined = undefined;
  /** Its money. */
  @state accessor summary: AccountSummary | undefined = undefined;

  @derived get isAgent(): boolean {
    return this.overview?.isdl === 1;
  }

  /** While the app signs in again by itself: settles when it has, or when it gives up. */
  pendingSignIn: Promise<unknown> | undefined;
  /** What needs a user meanwhile waits for that, and covers the page. */
  waitForSignIn(): Promise<unknown> | undefined {
    return (
      this.pendingSignIn &&
      withLoading(
        t('加载中...'),
        this.pendingSignIn.catch(() => undefined),
      )
    );
  }

  private readonly checks = new Latest();
  private readonly infos = new Latest();
  private readonly funds = new Latest();

  /** Begins with what the last run of the app knew. */
  restore(): void {
    this.isSignedIn = preferences.getBool('is_login');
  }

  /** Asks the server whether somebody is signed in. Without an answer it says false and changes nothing. */
  async checkSignedIn(): Promise<boolean> {
    try {
      const { code, qian } = await this.checks.of(getSignInState());
      if (code < 1) await this.forget();
      else await this.setSignedIn();
      const amount = unprovenAmount(qian);
      if (amount > 0) void remindOfUnprovenRecharge(amount);
      return code >= 1;
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      if (!(error instanceof Cancelled)) log(`登录状态未知: ${error.message}`, 'error');
      return false;
    }
  }

  /** The account at a glance, also when it hasn't come yet. */
  async getOverview(): Promise<AccountOverview> {
    this.overview ??= await this.infos.of(getAccountOverview.with({ quiet: false })());
    return this.overview;
  }

  /** Loads the account anew, and says what its owner should know. Who has just signed in needs no check. */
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
      // Signed in by an earlier generation of the app, or by a run that ended before it had stored who it was.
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
    try {
      this.summary = (await this.funds.of(getAccountSummary())).data ?? undefined;
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
    }
  }

  /** The server has let somebody in. */
  async setSignedIn(): Promise<void> {
    this.isSignedIn = true;
    if (!preferences.getBool('is_login')) await preferences.setBool('is_login', true);
  }

  /** Nobody is signed in any more. */
  async forget(): Promise<void> {
    this.isSignedIn = false;
    this.overview = undefined;
    this.summary = undefined;
    if (preferences.getBool('is_login')) await preferences.remove('is_login');
  }
}

export const user = new SignedInUser();
accountChanged.subscribe(() => {
  user.overview = undefined;
  user.summary = undefined;
});

/** Ends the caller unless a user is signed in, and opens the sign-in page. Who has left the page meanwhile wants neither. */
export async function requireSignIn(): Promise<void> {
  const { page } = stack;
  if (!user.isSignedIn) await user.waitForSignIn();
  if (page?.closeSignal.aborted) throw new Cancelled();
  if (user.isSignedIn) return;
  void open(signIn);
  throw new Cancelled();
}

/**
 * The same for what can wait: who signs in now goes on, over the main page that signing in leads to. The page that asked is
 * gone by then, so what opens next is not its own.
 */
export async function ensureSignedIn(): Promise<void> {
  if (!user.isSignedIn) await open(signIn);
  if (!user.isSignedIn) throw new Cancelled();
}

/** Opens a page for whoever signs in first where need be. */
export async function openAfterSignIn<Args>(
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): Promise<void> {
  await ensureSignedIn();
  await open(route, ...args);
}

/** Ends the caller unless the user's identity is certified, and offers to do that. */
export async function requireRealName(): Promise<void> {
  const { page } = stack;
  const { rz } = await user.getOverview();
  if (rz === 1) return;
  const text = t('当前账号未提交实名认证，或证件已过期，请先完成账户实名认证！');
  if (await whileOpen(page, showConfirm)(text, { cancel: t('暂不认证'), ok: t('前往认证') }))
    void open(certificationAdd, {});
  throw new Cancelled();
}

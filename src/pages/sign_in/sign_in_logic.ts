import { sendSignInEmailCode, sendSmsCode } from '#/api/sign_in/sign_up';
import { hashPassword } from '#/base/crypto';
import { isEmail } from '#/base/formats';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { currentBrand } from '#/base/settings';
import { signedUp } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { getNationalAuthResult, type NationalAuthResult } from '#/services/national_identity';
import { signIn, signInMethods } from '#/services/sign_in';
import { action, derived, state } from '#/state';
import { knownAccounts, preferences, rememberedCredential } from '#/storage';
import { showAnswer, toast } from '#/ui';
import { Phone } from '#/views/phone';
import { Agreement } from './agreement';
import type { SignInParams } from './params';
import { forgotPassword, signInBiometry, signUp } from './routes';
import { Slider } from './slider';

export type SignInType = 'password' | 'sms';
type TbLoginUser = knownAccounts.KnownAccount;

export class SignInLogic extends PageLogic<SignInParams | undefined> {
  @state accessor signInType: SignInType = 'password';
  /** Whether a link has asked for a sign-in by SMS code. Otherwise, Sorvi's second tab asks for a code by e-mail. */
  @state accessor isForcedSms = false;

  @state accessor account = '';
  /** The password, or the code of an authenticator if `isMfaLogin` is set. */
  @state accessor password = '';
  @state accessor isMfaLogin = false;
  /** The hash of the remembered password. Empty if there is none, or after the user has typed a password. */
  @state accessor passwordHash = '';
  @state accessor isRememberOn = false;
  @state accessor rememberedUsers: readonly TbLoginUser[] = [];

  @state accessor email = '';
  readonly phone = new Phone();
  @state accessor code = '';
  readonly slider = new Slider();
  readonly agreement = new Agreement(this);
  /**
   * The result of the national identity app. The next attempt can use it again if the server has only asked for a
   * confirmation or an account.
   */
  private identity: NationalAuthResult | undefined;

  /** What the visible form asks for: a password, a code by e-mail or a code by SMS. */
  @derived get mode(): 'password' | 'email' | 'sms' {
    if (this.isForcedSms) return 'sms';
    if (this.signInType === 'password') return 'password';
    return currentBrand() === 'sorvi' ? 'email' : 'sms';
  }

  @derived get isSignInEnabled(): boolean {
    const typed = {
      password: [this.account, this.passwordHash || this.password],
      email: [this.email, this.code],
      sms: [this.phone.number, this.code],
    };
    return typed[this.mode].every((text) => text.trim());
  }

  /** The remembered accounts whose name or e-mail address contains the typed text. */
  @derived get suggestions(): readonly TbLoginUser[] {
    const plain = (text: string) => text.toLowerCase().replaceAll(' ', '');
    const word = plain(this.account);
    return this.rememberedUsers.filter(({ account, email }) =>
      [account, email].some((own) => own && plain(own).includes(word)),
    );
  }

  override async onOpen(): Promise<void> {
    log('跳转到登录页');
    signedUp.subscribe((account) => this.fillRegistered(account), this.closeSignal);
    const { args } = this;
    if (args?.loginType === 'sms') {
      this.signInType = 'sms';
      this.isForcedSms = currentBrand() === 'sorvi';
    }
    this.rememberedUsers = await knownAccounts.getAllAccounts();
    const last = args ? undefined : await knownAccounts.getLastAccount();
    if (this.isTyped) return;
    if (args) {
      const isRemembered = args.isRemember === '1';
      await this.fill(args.account, isRemembered ? this.rememberedAs(args.account) : undefined, isRemembered);
    } else if (last?.credential_id.trim()) this.replace(signInBiometry, { userId: last.user_id });
    else if (last) await this.fill(last.account || last.user_id, last);
  }

  /** Whether the user has typed something, even before the device has read the last account. */
  private get isTyped(): boolean {
    const { account, password, email, phone, code } = this;
    return [account, password, email, phone.typed, code].some(Boolean);
  }

  /** Finds a remembered account by its id or its name. Accounts from earlier versions of the app may have no name. */
  private rememberedAs(name: string): TbLoginUser | undefined {
    return this.rememberedUsers.find(({ user_id: id, account }) => name && [id, account].includes(name));
  }

  /**
   * Fills in an account. Also fills in its remembered password, unless the form asks for the code of an authenticator,
   * or the user has typed something else in the meantime.
   */
  private async fill(
    account: string,
    known: TbLoginUser | undefined,
    isRememberOn = known?.is_remember === '1',
  ): Promise<void> {
    this.account = account;
    this.typePassword('');
    this.isRememberOn = isRememberOn;
    const passwordHash = known ? await rememberedCredential(known.user_id) : '';
    if (this.account === account && !this.password && !this.isMfaLogin) this.passwordHash = passwordHash;
  }

  choose(user: TbLoginUser): Promise<void> {
    return this.fill(user.user_id, user);
  }

  /** The remembered password belongs to the previous account, so it is removed from the form. */
  typeAccount(text: string): void {
    this.account = text;
    this.passwordHash = '';
  }

  typePassword(text: string): void {
    this.password = text;
    this.passwordHash = '';
  }

  switchMfa(isMfa: boolean): void {
    this.isMfaLogin = isMfa;
    this.typePassword('');
  }

  chooseType(type: SignInType): void {
    if (type === this.signInType && !this.isForcedSms) return; // keeps the solved captcha
    this.signInType = type;
    this.isForcedSms = false;
    this.slider.reset();
  }

  private fillRegistered(account: string): void {
    this.account = account;
    this.typePassword('');
    this.isRememberOn = false;
  }

  /** Returns whether a code was sent. */
  async sendCode(): Promise<boolean> {
    const { mode, phone, slider } = this;
    const email = this.email.trim();
    const wrong =
      (mode === 'email' ? this.wrongEmail : phone.error) ?? (slider.isDone ? '' : t('请滑动验证！'));
    if (wrong) {
      toast(wrong);
      return false;
    }
    await this.agreement.ask();
    const options = { captchaProof: slider.take() };
    if (mode === 'sms') {
      showAnswer(await sendSmsCode.with(options)(phone.formatted));
      return true;
    }
    try {
      showAnswer(await sendSignInEmailCode.with(options)(email));
      return true;
    } finally {
      slider.reset();
    }
  }

  private get wrongEmail(): string | undefined {
    return isEmail(this.email.trim()) ? undefined : t('请输入正确格式的邮箱！');
  }

  @action async submit(): Promise<void> {
    const wrong = this.wrong;
    if (wrong) return toast(wrong);
    await this.agreement.ask();
    void preferences.setBool('sign_in_protocol_status_key', true);
    if (this.mode === 'password') return this.loginByAccount();

    const code = this.code.trim();
    try {
      if (this.mode === 'email')
        await signIn(signInMethods.emailCode, { email: this.email.trim(), code }, this.closeSignal);
      else await signIn(signInMethods.smsCode, { phone: this.phone.formatted, code }, this.closeSignal);
    } finally {
      this.slider.reset();
    }
  }

  private get wrong(): string | undefined {
    switch (this.mode) {
      case 'password':
        if (!this.account.trim()) return t('请输入账号！');
        return this.passwordHash || this.password.trim() ? undefined : t('密码格式为8-32位字母数字组合！');
      case 'email':
        return this.wrongEmail ?? (this.code.trim() ? undefined : t('请输入邮箱验证码！'));
      case 'sms':
        return this.phone.error ?? (this.code.trim() ? undefined : t('请输入短信验证码！'));
    }
  }

  private loginByAccount(): Promise<void> {
    const { account, password, passwordHash, isRememberOn: remember } = this;
    if (this.isMfaLogin)
      return signIn(signInMethods.authenticator, { account, code: password }, this.closeSignal);
    return signIn(
      signInMethods.password,
      { account, passwordHash: passwordHash || hashPassword(password), remember },
      this.closeSignal,
    );
  }

  /** Signs in with the national identity app. */
  @action async signInByIdentity(): Promise<void> {
    await this.agreement.ask();
    const identity = this.identity ?? (await getNationalAuthResult());
    this.identity = undefined;
    if (!identity) return;
    const again = () => (this.identity = identity);
    await signIn(signInMethods.nationalIdentity, { identity, again }, this.closeSignal);
  }

  signUp(): void {
    trackEvent('account_register', { label: 'times' });
    void this.open(signUp, { source: '' });
  }

  forgotPassword(): void {
    const email = resolveForgotPasswordEmailFromInput(this.account, this.rememberedUsers);
    void this.open(forgotPassword, { email });
  }
}

/**
 * Returns the typed text if it is an e-mail address. Otherwise returns the e-mail address of the remembered account
 * with this name, or an empty text.
 */
export function resolveForgotPasswordEmailFromInput(
  input: string,
  users: readonly Pick<TbLoginUser, 'user_id' | 'account' | 'email'>[],
): string {
  const typed = input.trim();
  if (isEmail(typed)) return typed;
  const isMeant = (name: string) => name.trim().toLowerCase() === typed.toLowerCase();
  const known = users.find(
    ({ user_id, account, email }) => (isMeant(user_id) || isMeant(account)) && isEmail(email.trim()),
  );
  return known?.email.trim() ?? '';
}

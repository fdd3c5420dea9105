import { getChallenge } from '#/api/sign_in/fingerprint';
import { t } from '#/base/i18n';
import { brandName } from '#/base/settings';
import { PageLogic } from '#/navigation';
import { Refused } from '#/network/request';
import { type BiometricAnswer, type BiometricFault, host } from '#/platform/host';
import { biometryErrorText, forgetBiometry, isBiometryCancelled } from '#/services/biometry';
import { signIn, signInMethods } from '#/services/sign_in';
import { action, isBusy, state } from '#/state';
import { knownAccounts, preferences } from '#/storage';
import { showConfirm, toast } from '#/ui';
import { signIn as signInPage } from './routes';

type TbLoginUser = knownAccounts.KnownAccount;

const UNKNOWN_CREDENTIAL = -222;

export class SignInBiometryLogic extends PageLogic<{ readonly userId: string }> {
  /** The accounts with a biometric sign-in on this device. The account that the page was opened for comes first. */
  @state accessor biometryUsers: readonly TbLoginUser[] = [];
  @state accessor activeUser: TbLoginUser | undefined = undefined;
  /** Undefined until the page opens. */
  private loading: Promise<void> | undefined;

  override async onOpen(): Promise<void> {
    await (this.loading = this.loadUsers());
    if (preferences.getBool('is_manual_logout') && !preferences.getBool('biometry_has_rested'))
      return void preferences.setBool('biometry_has_rested', true);
    // The user has tapped while the accounts were loading. A tap starts the sign-in without the notice.
    if (isBusy(this, 'submit')) return;
    if (!(await this.whileOpen(ensureFirstUseNoticeConfirmed)())) return;
    await this.submit();
  }

  private async loadUsers(): Promise<void> {
    const { userId } = this.args;
    const current = await (userId ? knownAccounts.findAccount(userId) : knownAccounts.getLastAccount());
    const bound = (await knownAccounts.getAllAccounts()).filter(({ credential_id }) => credential_id.trim());
    const ids = bound.map(({ user_id }) => user_id);
    const users = bound.filter(({ user_id }, place) => ids.indexOf(user_id) === place);
    const own = users.find(({ user_id }) => user_id === current?.user_id);
    this.biometryUsers = own ? [own, ...users.filter((user) => user !== own)] : users;
    this.activeUser = own ?? current ?? users[0];
  }

  /**
   * Signs in the account that is active at the time of the tap, even if the user selects another one during the
   * sign-in.
   */
  @action async submit(): Promise<void> {
    await this.loading?.catch(() => undefined);
    const user = this.activeUser;
    if (!user) return toast(t('未找到最近登录账号，请使用普通登录'));
    if (!user.credential_id.trim()) return toast(t('当前账号未开通生物认证，请使用普通登录'));
    try {
      await this.attempt(user.user_id, user.credential_id.trim());
    } finally {
      const known = await knownAccounts.findAccount(user.user_id);
      // The sign-in has removed the binding because it is no longer valid. The user needs another way to sign in.
      if (!known?.credential_id && !this.closeSignal.aborted) this.signInOtherwise(user);
    }
  }

  private async attempt(uid: string, credential_id: string): Promise<void> {
    const { data } = await this.whileOpen(getChallenge)(credential_id).catch(async (error: unknown) => {
      if (error instanceof Refused && error.reply.code === UNKNOWN_CREDENTIAL) await forgetBiometry(uid);
      throw error;
    });
    if (!data?.challenge_id || !data.payload_to_sign || data.expires_in < 1)
      return toast(t('生物认证参数异常，请稍后重试'));
    const until = Date.now() + data.expires_in * 1000;
    void preferences.setBool('sign_in_biometry_first_use_notice_confirmed', true);

    const prompt = { title: t('请验证身份以完成登录'), cancel: t('取消') };
    const answer = await host.signWithKey({ alias: credential_id, payload: data.payload_to_sign, prompt });
    const { fault, value: signature } = answer;
    if (fault && UNUSABLE.has(fault)) {
      await forgetBiometry(uid);
      return toast(t('当前设备未满足生物认证条件，请使用普通登录'));
    }
    if (fault || !signature) return toast(explanation(answer));
    if (Date.now() > until) return toast(t('认证已超时，请点击图标重新发起验证'));
    const { challenge_id } = data;
    await signIn(signInMethods.biometry, { credential_id, challenge_id, signature, uid }, this.closeSignal);
    toast(t('生物识别认证登录成功'));
  }

  signInOtherwise(user = this.activeUser): void {
    const account = user?.account || user?.user_id || '';
    this.close(this.open(signInPage, { account, isRemember: user?.is_remember }));
  }
}

/** The binding is removed after these faults, because another attempt or another finger wouldn't help. */
const UNUSABLE = new Set<BiometricFault>([
  'notEnrolled',
  'notSupported',
  'passcodeNotSet',
  'keyNotFound',
  'keyInvalidated',
  'keyAlreadyExists',
]);

function explanation(answer: BiometricAnswer): string {
  const { fault, message } = answer;
  if (isBiometryCancelled(answer)) return t('您已取消本次生物认证');
  return biometryErrorText(fault) || message || t(fault ? '未知异常' : '生物认证失败');
}

/**
 * Shows a notice about biometric sign-ins until it has been confirmed once on this device. Returns whether it is
 * confirmed.
 */
async function ensureFirstUseNoticeConfirmed(): Promise<boolean> {
  const isConfirmed =
    preferences.getBool('sign_in_biometry_first_use_notice_confirmed') ||
    (await showConfirm(
      t(
        '1、为了方便您使用{brand} APP，我们提供设备指纹的快捷认证方式，您可通过本功能进行开通。指纹信息由手机设备采集和处理，{brand} APP不留存上述信息。\n2、手机录入的所有指纹均可登录，请注意留存您本人的指纹。\n3、指纹登录开通后仅对本机有效，在其他手机上登录时需要重新开通。',
        { brand: brandName() },
      ),
      { title: t('温馨提示'), align: 'start', ok: t('确认') },
    ));
  if (isConfirmed) await preferences.setBool('sign_in_biometry_first_use_notice_confirmed', true);
  return isConfirmed;
}

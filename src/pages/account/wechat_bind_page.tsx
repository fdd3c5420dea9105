/*
 * Leads the user through binding a WeChat account in three steps: scan a QR code, type the code
 * that WeChat sends, and see the success message. `step` in the logic decides which view is shown.
 * While the page is open, a timer asks the server whether the QR code has been scanned, and moves
 * the page on from the first step. Typing the code and submitting it does the actual binding.
 */
import { bindWechat, getWechatCode, getWechatScan } from '#/api/security/factors';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { openWxScanner } from '#/platform/app_utils';
import { saveImage } from '#/services/photos';
import { action, Resource, state } from '#/state';
import {
  bindField,
  Button,
  Card,
  closeIfUnknown,
  Column,
  Field,
  Icon,
  Image,
  Page,
  Row,
  showAnswer,
  Steps,
  Text,
  toast,
  useAutoLoad,
} from '#/ui';
import { iconScan, iconSelectOnCircleFill, iconWechat, imgSuccess, signIconLockFill } from '#/ui/pictures';

/**
 * The two replies of getWechatScan that lead to an action. Any other code changes nothing, and the
 * next round of the timer asks again.
 */
const SCANNED = 1;
const EXPIRED = -9;

/**
 * The page returns true if it has bound the WeChat account. It also returns true if no reply came, because the server
 * may have bound it.
 */
export class WechatBindLogic extends PageLogic<{ readonly type: '0' | '1' | 'true' }, boolean> {
  readonly qrCode = new Resource({ load: getWechatCode });
  /** The user scans the QR code, and then types the code that WeChat has sent. */
  @state accessor step: 'scan' | 'code' | 'bound' = 'scan';
  @state accessor code = '';
  /**
   * Stops the polling for good after a scan. It is separate from `step`, because openWechat can
   * show the code step before anything has been scanned.
   */
  private isScanned = false;

  override onOpen(): void {
    // The timer keeps running through all steps. The method itself decides whether there is
    // anything to ask.
    this.every(3000, () => this.askWhetherScanned());
  }

  /**
   * Asks about the QR code on show. It does nothing while no code is loaded, after a scan, or once
   * the account is bound.
   */
  private async askWhetherScanned(): Promise<void> {
    const token = this.qrCode.value?.token;
    if (!token || this.isScanned || this.step === 'bound') return;
    const { code } = await this.whileOpen(getWechatScan)(token);
    if (token !== this.qrCode.value?.token) return; // the user has loaded a new QR code meanwhile
    // Loads a new QR code with a new token, which the next round then asks about. The method ends
    // at the following check, since an expired code isn't a scanned one.
    if (code === EXPIRED) await this.qrCode.refresh();
    if (code !== SCANNED) return;
    this.isScanned = true;
    // The user may have moved on while the request was running. Only the first step advances, so a
    // late reply can't take the page from 'bound' back to 'code'.
    if (this.step === 'scan') this.step = 'code';
  }

  saveQrCode(): Promise<boolean> {
    return saveImage(this.qrCode.value?.img_url ?? '');
  }

  /**
   * Changes the step before WeChat opens, so the field for the code is ready when the user
   * returns. The polling goes on in the meantime.
   */
  async openWechat(): Promise<void> {
    this.step = 'code';
    if (!(await this.whileOpen(openWxScanner)())) toast(t('您还没有安装微信！'));
  }

  @action async submit(): Promise<void> {
    // Type '0' is a first binding and gives `isChange` false. Both '1' and 'true' give true.
    const binding = this.whileOpen(bindWechat)(this.code, { isChange: this.args.type !== '0' });
    const answer = await closeIfUnknown(binding, this);
    // Any other code leaves the step as it is, so the user can correct the input and submit again.
    if (answer.code === 1) this.step = 'bound';
    else showAnswer(answer);
  }

  /** Called when the user goes back. If the WeChat account is already bound, the page returns true. */
  override canLeave(): boolean {
    // The success view has its own button with the same result. Going back has to report it too,
    // or the opener wouldn't learn of the binding.
    if (this.step === 'bound') this.close(true);
    return true;
  }
}

interface StepProps {
  readonly logic: WechatBindLogic;
}

/**
 * The order must match the entries of `Steps` in the page, because the index marks the current
 * one. Example: 'code' gives 1, the second entry.
 */
const STEPS = ['scan', 'code', 'bound'] as const;
/**
 * The views are function declarations further down. These are hoisted, so they can be used here
 * already.
 */
const VIEWS = { scan: Scan, code: Code, bound: Bound } as const;

/** Binds a WeChat account, or replaces the WeChat account that is already bound. */
export default page(WechatBindLogic, function WechatBindPage({ logic }) {
  // A different component for each step, so a change of step removes the old view and mounts the
  // new one.
  const View = VIEWS[logic.step];
  return (
    <Page title={t('微信绑定')}>
      <Column padding={[16, 12]}>
        <Steps
          of={[
            { text: t('微信扫码'), picture: iconScan },
            { text: t('输入验证码'), picture: signIconLockFill },
            { text: t('成功绑定'), picture: iconSelectOnCircleFill },
          ]}
          at={STEPS.indexOf(logic.step)}
        />
      </Column>
      <Card>
        <Column gap={16} padding={[16, 0]}>
          <View logic={logic} />
        </Column>
      </Card>
    </Page>
  );
});

const Title = ({ children }: { readonly children: string }) => (
  <Text size={17} bold align="center">
    {children}
  </Text>
);

/**
 * Loads the QR code when this step is shown. The refresh button stands in for the picture in two
 * cases: the load has failed with no earlier code to show, or the picture itself can't be
 * displayed. If a refresh fails while an older code is present, that code stays on show.
 */
function Scan({ logic }: StepProps) {
  const { qrCode } = logic;
  useAutoLoad(qrCode);
  const again = (
    <Button variant="plain" onTap={() => qrCode.refresh()}>
      {t('刷新二维码')}
    </Button>
  );
  return (
    <>
      <Title>{t('微信扫码')}</Title>
      <Text tone="subtitle" align="center">
        {t('1、将二维码保存到本地相册')}
        <br />
        {t('2、打开')}
        <Text tone="primary">{t('微信扫一扫')}</Text>
        {t('点击')}
        <Text tone="primary">{t('相册')}</Text>
        {t('选择二维码进行识别')}
      </Text>
      <Row justify="center">
        {qrCode.failed && !qrCode.value ? (
          again
        ) : (
          <Image src={qrCode.value?.img_url ?? ''} size={211} fallback={again} label={t('微信扫码')} />
        )}
      </Row>
      <Row gap={6} justify="center">
        <Icon of={iconWechat} />
        <Text size={13}>{t('使用微信扫一扫完成认证')}</Text>
      </Row>
      <Row gap={12}>
        <Button variant="plain" wide onTap={() => logic.saveQrCode()}>
          {t('保存到相册')}
        </Button>
        <Button wide onTap={() => logic.openWechat()}>
          {t('打开微信')}
        </Button>
      </Row>
    </>
  );
}

/**
 * The field writes straight to `code` in the logic, which `submit` reads. The Enter key and the
 * button therefore send the same value.
 */
function Code({ logic }: StepProps) {
  return (
    <>
      <Title>{t('请输入验证码')}</Title>
      <Text tone="error-text" align="center">
        {t('请输入官方公众号给您发的验证码')}
      </Text>
      <Field
        autoFocus
        tall
        kind="digits"
        maxLength={6}
        align="center"
        {...bindField(logic, 'code')}
        placeholder={t('请输入验证码')}
        onEnter={() => logic.submit()}
      />
      <Button onTap={() => logic.submit()}>{t('确定')}</Button>
    </>
  );
}

/**
 * Reached only after the server has confirmed the binding, so the button closes the page with
 * true.
 */
function Bound({ logic }: StepProps) {
  return (
    <>
      <Row justify="center">
        <Icon of={imgSuccess} size={80} />
      </Row>
      <Title>{t('恭喜你，绑定成功')}</Title>
      <Text tone="subtitle" align="center">
        {t('微信已成功修改并绑定您的账户')}
      </Text>
      <Button onTap={() => logic.close(true)}>{t('确定')}</Button>
    </>
  );
}

import { isByAlipay, isByBank, payerNames, type UnprovenRecharge } from '#/api/funds/history';
import { getProofCode, getProofResult, isPicture } from '#/api/funds/recharge';
import { t, tServer } from '#/base/i18n';
import { brandName, byBrand, settings } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { saveImage, saveQrCode } from '#/services/photos';
import { Countdown, Resource, state } from '#/state';
import {
  Button,
  Card,
  Column,
  copyToClipboard,
  Icon,
  Image,
  Link,
  NoData,
  Page,
  QrCode,
  ReservedSpace,
  ResourcePart,
  Row,
  showAlert,
  Tag,
  Text,
  useLongPress,
} from '#/ui';
import { bgChargeSendVerify, icCopyCode, icLongFinger } from '#/ui/pictures';

/** How long a QR code is valid, and how often the page asks for its result. */
const VALID_S = 600;
const POLL_MS = 5000;

export class RechargeVerifyLogic extends PageLogic<UnprovenRecharge> {
  /** The seconds until the QR code expires. */
  readonly time = new Countdown(this.closeSignal);
  readonly code = new Resource({
    load: async (options) => {
      const code = await getProofCode.with(options)(this.args.id, this.args.sm);
      this.time.set(VALID_S);
      this.step = '';
      return code;
    },
  });
  /** The message for the current step of the verification. Empty until the user has scanned the QR code. */
  @state accessor step = '';

  override onOpen(): void {
    this.every(POLL_MS, () => this.check());
  }

  /** Asks the server for the result of the QR code. Ignores the reply if a new QR code was loaded meanwhile. */
  async check(): Promise<void> {
    const code = this.code.value;
    if (!code || !this.time.secondsLeft) return;
    const answer = await this.whileOpen(getProofResult)(this.args.sm, code.data.token);
    if (code !== this.code.value) return;
    if (answer.code === -1) this.step = tServer(answer.msg);
    if (answer.code !== 1) return;
    const end = ENDS[answer.data];
    this.step = end ? '' : t(STEPS[answer.data] ?? '异常错误');
    if (!end) return;
    await showAlert(t(end), { ok: t('关闭当前页') });
    this.close();
  }

  /** Saves the QR code to the user's photos. */
  async save(): Promise<void> {
    const code = this.code.value;
    if (code) await (isPicture(code) ? saveImage : saveQrCode)(code.data.img_url);
  }
}

const STEPS: Readonly<Record<number, string>> = {
  9: '您已扫描二维码，请按提示输入并回复',
  10: '已确认本人充值，请点击提示中的实人认证链接进行认证',
};
const ENDS: Readonly<Record<number, string>> = {
  1: '已确认本人充值，充值款项已可使用',
  2: '已否认本人充值，充值款项将原路退回',
};

interface LogicProps {
  readonly logic: RechargeVerifyLogic;
}

/** Lets the user verify that they made a recharge: with a QR code, or by sending a message. */
export default page(RechargeVerifyLogic, function RechargeVerifyPage({ logic }) {
  return (
    <Page title={t('扫码验证')}>
      {logic.args.id ? (
        <>
          <ByCode logic={logic} />
          <ByMessage of={logic.args} />
        </>
      ) : (
        <NoData />
      )}
    </Page>
  );
});

function ByCode({ logic }: LogicProps) {
  const { args, time, step } = logic;
  const { sm2: way, sm3: account } = args;
  const isAlipay = isByBank(args) || isByAlipay(args);
  const from = isByBank(args)
    ? t('请使用【{names}】的支付宝', { names: payerNames(args).join(' 或 ') })
    : t('请用您充值使用的{way}', { way: tServer(way) });
  const strong = (text: string) => <Text size={12} tone="link">{` ${text} `}</Text>;
  return (
    <Card title={t('方式一')}>
      <Column gap={10} align="center">
        <Text size={16} bold>
          {t('{way}扫码关注验证', { way: tServer(way) })}
        </Text>
        <Text size={12} align="center">
          {from}
          {strong(t('扫码关注'))}
          {isAlipay ? (
            <>
              {t('{account}验证，扫码进入生活号后请', { account: tServer(account) })}
              {strong(t('点击【消息】按钮'))}
              {t('查看验证信息')}
            </>
          ) : (
            way === '微信' && t('{account}验证', { account: tServer(account) })
          )}
        </Text>
        <Code logic={logic} />
        <Row gap={4}>
          <Icon of={icLongFinger} size={16} />
          <Text size={12} tone="subtitle">
            {t('长按二维码保存/截图添加在线客服')}
          </Text>
        </Row>
        <ReservedSpace of={logic.code} name="recharge code time" defaultHeight={20}>
          {time.secondsLeft !== undefined && <Tag tone="warning">{timeText(time.secondsLeft)}</Tag>}
        </ReservedSpace>
        {step && (
          <Text size={16} tone="error" align="center">
            {step}
          </Text>
        )}
      </Column>
    </Card>
  );
}

function timeText(left: number): string {
  if (left === 0) return t('二维码已失效，请重新刷新');
  const [minutes, seconds] = [Math.floor(left / 60), left % 60].map((part) => String(part).padStart(2, '0'));
  return t('二维码有效期 {time}，超时需要重新刷新', { time: `${minutes}:${seconds}` });
}

const SIDE = 154;

/** The QR code. A tap loads a new one, and a long press saves it to the photos. */
function Code({ logic }: LogicProps) {
  const { code, time } = logic;
  const { fingers, wasLong } = useLongPress(() => void logic.save());
  return (
    <ResourcePart of={code} height={SIDE}>
      {(shown) =>
        time.secondsLeft === 0 ? (
          <Column gap={8} align="center" padding={[40, 0]}>
            <Text size={12} tone="error-text">
              {t('二维码已失效，请重新刷新')}
            </Text>
            <Link onTap={() => code.refresh()}>{t('重新刷新')}</Link>
          </Column>
        ) : (
          <div {...fingers}>
            <Button variant="bare" label={t('重新刷新')} onTap={() => wasLong() || code.refresh()}>
              {isPicture(shown) ? (
                <Image src={shown.data.img_url} size={SIDE} />
              ) : (
                <QrCode text={shown.data.img_url} size={SIDE} />
              )}
            </Button>
          </div>
        )
      }
    </ResourcePart>
  );
}

/** The name of the WeChat account that receives the message, for recharges that were paid with WeChat. */
const wechatAccount = () =>
  byBrand({ korvan: t('{brand}网服务', { brand: brandName() }), sorvi: brandName() });

function ByMessage({ of: { sm2: way } }: { readonly of: UnprovenRecharge }) {
  const account = way === '微信' ? wechatAccount() : settings.SECURITY_APP_NAME;
  const word = t('充值验证');
  const copyWord = () => copyToClipboard(word);
  return (
    <Card title={t('方式二')}>
      <Column gap={10} align="center">
        <Text size={16} bold>
          {t('手动发送验证码')}
        </Text>
        <Text size={12} align="center">
          {t('请用您充值使用的{way}关注', { way: tServer(way) })}
          <Text size={12} tone="warning-text">{` ${account} `}</Text>
          {t('公众号并发送：')}
        </Text>
        <Icon of={bgChargeSendVerify} size="full" />
        <Button variant="plain" onTap={copyWord}>
          <Icon of={icCopyCode} size={18} /> {t('复制验证码“{word}”', { word })}
        </Button>
      </Column>
    </Card>
  );
}

import {
  getIdentityCheck,
  sendEmailCode,
  sendNewEmailCode,
  sendPhoneCode,
  verifyEmail,
  verifyNewEmail,
  verifyPhone,
  verifyRealName,
  verifySecurityAnswer,
} from '#/api/security/verification';
import { t } from '#/base/i18n';
import { orEmpty, record, text } from '#/base/record';
import { type PageScope, whileOpen } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { saveQrCode } from '#/services/photos';
import { askVerification, Column, QrCode, showConfirm, Text, toast } from '#/ui';

type Answers = NonNullable<Awaited<ReturnType<typeof askVerification>>>;
type Reply = Promise<{ readonly code: number }>;

interface Check {
  readonly kind: Parameters<typeof askVerification>[0]['kind'];
  /**
   * The answers that the user has to give, in the order in which the app checks them. Each has the text of the toast
   * that appears if the answer is missing.
   */
  readonly needs: readonly (readonly [keyof Answers, string])[];
  readonly sendCode?: (id: string, typed: string) => ReturnType<typeof sendPhoneCode>;
  readonly send: (id: string, answers: Answers) => Reply;
}

const CODE = ['code', '请输入验证码！'] as const;
const REAL_NAME = '验证实名';

/** The ways to verify the user. The keys are the names that the customer service uses. */
const CHECKS: Readonly<Record<string, Check>> = {
  [REAL_NAME]: {
    kind: 'typeRealName',
    needs: [
      ['first', '请输入您的账户所有者姓名！'],
      ['second', '请输入您的账户所有者身份证号码！'],
    ],
    send: (id, { first, second }) => verifyRealName(id, first, second),
  },
  验证手机: {
    kind: 'typePhone',
    needs: [CODE],
    sendCode: (id) => sendPhoneCode(id),
    send: (id, { code }) => verifyPhone(id, code),
  },
  验证邮箱: {
    kind: 'typeEmail',
    needs: [CODE],
    sendCode: (id) => sendEmailCode(id),
    send: (id, { code }) => verifyEmail(id, code),
  },
  验证新邮箱: {
    kind: 'typeNewEmail',
    needs: [['first', '请输入邮箱！'], CODE],
    sendCode: sendNewEmailCode,
    send: (id, { first, code }) => verifyNewEmail(id, first, code),
  },
  验证密保: {
    kind: 'typeSecret',
    needs: [
      ['first', '请输入您的问题！'],
      ['second', '请输入您的问题答案'],
    ],
    send: (id, { second }) => verifySecurityAnswer(id, second),
  },
};
const ACCOUNT = '验证账户';

/**
 * Lets the user prove their identity for a ticket. `name` is the customer service's name for the kind of proof. Returns
 * true only if the server has confirmed the proof.
 */
export async function verifyForTicket(page: PageScope, id: string, name: string): Promise<boolean> {
  const check = CHECKS[name];
  let value = '';
  if (name !== REAL_NAME) {
    const { code, json } = await whileOpen(page, getIdentityCheck)(id, name);
    if (code !== 1) return false;
    if (name === ACCOUNT) {
      const address = text(json.data);
      if (/^https?:/i.test(address)) await whileOpen(page, openUrl)(address);
      return false;
    }
    if (!check) {
      await verifyAlipay(page, orEmpty(Alipay)(json.data));
      return false;
    }
    value = text(json.data);
  }
  const { kind, needs, sendCode, send } = check!;
  const answers = await whileOpen(
    page,
    askVerification,
  )({
    kind,
    title: t(name),
    value,
    sendCode: sendCode && ((typed) => sendCode(id, typed)),
  });
  if (!answers) return false;
  const missing = needs.find(([field]) => !answers[field]);
  if (missing) {
    toast(t(missing[1]));
    return false;
  }
  return (await whileOpen(page, send)(id, answers)).code === 1;
}

/** The Alipay account to verify, and the content of the QR code for it. */
const Alipay = record({ zfbzh: text, url: text });

async function verifyAlipay(page: PageScope, { zfbzh, url }: ReturnType<typeof Alipay.parse>): Promise<void> {
  const content = (
    <Column gap={12} align="center">
      <Text bold>
        {t('需验证支付宝账号：')}
        {zfbzh}
      </Text>
      <Text size={12} tone="primary">
        {t('安全提醒：该验证不会对您的支付宝产生任何安全风险，仅限账户一致性验证，请您放心！')}
      </Text>
      <QrCode text={url} size={200} />
    </Column>
  );
  const question = { title: t('验证支付宝'), ok: t('保存并打开扫一扫'), closeOnMaskTap: true };
  if ((await whileOpen(page, showConfirm)(content, question)) && (await saveQrCode(url)))
    await whileOpen(page, openUrl)('alipayqr://platformapi/startapp?saId=10000007');
}

import { changeCertifiedPhone, getCertifiedPhone, sendNewPhoneCode } from '#/api/certification/certification';
import { t, tLines } from '#/base/i18n';
import { protectionChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, reloadIfUnknown, Resource, state, Validator } from '#/state';
import {
  Card,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  Page,
  PhoneField,
  ResourcePart,
  SafeHtml,
  showAnswer,
  Skeleton,
  SmsCodeButton,
  type SmsCodeSendType,
  Tag,
  toast,
} from '#/ui';
import { Phone } from '#/views/phone';

/** Certifies a phone number for the account, or replaces the certified number. */
export class CertificationPhoneLogic extends PageLogic {
  readonly info = new Resource({ load: getCertifiedPhone });
  /** Whether the user is replacing the certified number. */
  @state accessor isUpdatePhoneMode = false;
  @state accessor phone = new Phone();
  @state accessor code = '';
  readonly rules = new Validator({
    phone: () => this.phone.error,
    code: () => !this.code.trim() && t('请填写验证码！'),
  });

  get hasForm(): boolean {
    return !!this.info.value && (this.info.value.rz !== 1 || this.isUpdatePhoneMode);
  }

  /** Opens or closes the form for a new number. The form is always empty at first. */
  updatePhone(isWanted: boolean): void {
    this.isUpdatePhoneMode = isWanted;
    [this.phone, this.code] = [new Phone(), ''];
    this.rules.reset();
  }
  /** In the form for a new number, going back only closes the form and shows the certified number again. */
  override canLeave(): boolean {
    if (!this.isUpdatePhoneMode) return true;
    this.updatePhone(false);
    return false;
  }

  async sendCode(by: SmsCodeSendType): Promise<boolean> {
    const { error, formatted } = this.phone;
    if (error) {
      toast(error);
      return false;
    }
    showAnswer(await this.whileOpen(sendNewPhoneCode)(formatted, by === 'telegram' ? '200' : '1'));
    return true;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const changing = this.whileOpen(changeCertifiedPhone)(
      this.phone.formatted,
      this.code.trim(),
      this.info.value!,
    );
    showAnswer(await reloadIfUnknown(changing, () => this.showCertified()));
    protectionChanged.publish();
    void user.refreshOverview({ login: true });
    this.close();
  }

  /** If no reply comes, closes the form and shows the number that is certified now. */
  private showCertified(): Promise<void> {
    if (this.isUpdatePhoneMode) this.updatePhone(false);
    return this.info.refresh();
  }
}

export default page(CertificationPhoneLogic, function CertificationPhonePage({ logic }) {
  const title = logic.isUpdatePhoneMode ? t('修改手机号') : t('手机认证');
  const cards = (
    <>
      <ResourcePart of={logic.info} height={107} skeleton={<Skeleton of="fields" fields={[2]} />}>
        {({ sj }) => (logic.hasForm ? <PhoneForm logic={logic} /> : <Certified logic={logic} phone={sj} />)}
      </ResourcePart>
      <Card title={t('认证说明')}>
        <SafeHtml size={12} tone="content" text={tLines(ABOUT)} />
      </Card>
    </>
  );
  if (!logic.hasForm) return <Page title={title}>{cards}</Page>;
  return (
    <FormPage title={title} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      {cards}
    </FormPage>
  );
});

interface LogicProps {
  readonly logic: CertificationPhoneLogic;
}

const Certified = ({ logic, phone }: LogicProps & { readonly phone: string }) => (
  <Card>
    <FormRow label={t('手机状态')}>
      <Tag tone="success">{t('已认证')}</Tag>
    </FormRow>
    <FormRow label={t('手机号码')}>
      {phone}
      <Link onTap={() => logic.updatePhone(true)}>{t('修改手机号')}</Link>
    </FormRow>
  </Card>
);

function PhoneForm({ logic }: LogicProps) {
  const { phone, rules } = logic;
  const wrong = rules.error('phone');
  return (
    <Card>
      <FormRow
        label={t('手机号码')}
        error={wrong}
        below={
          <PhoneField
            area={phone.area}
            number={phone.typed}
            onChange={(area, typed) => Object.assign(phone, { area, typed })}
            placeholder={t('请输入手机号码')}
            error={!!wrong}
          />
        }
      />
      <FieldRow
        of={logic}
        field="code"
        kind="digits"
        label={t('验证码')}
        placeholder={t('请输入手机验证码')}
        after={<SmsCodeButton onTap={(by) => logic.sendCode(by)} />}
        ownLine
      />
    </Card>
  );
}

const ABOUT = [
  '1、在手机认证页面，填写您的手机号码，获取手机验证码，提交认证；',
  '2、如果账户预留的手机号码和认证提交的手机号码不一致，系统会自动修改客户资料中手机号码为提交的认证手机号码；',
  '3、认证手机，可以让我们快速联系到您解决您的问题。手机也将做为帐号安全体系的一部分，保障您的帐号安全。',
];

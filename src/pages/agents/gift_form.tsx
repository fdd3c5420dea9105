import type { Gift } from '#/api/agents/agents';
import type { Call } from '#/api/call';
import { getCharacterPicture } from '#/api/captcha';
import { NoResponse } from '#/base/failure';
import { t } from '#/base/i18n';
import { PageLogic } from '#/navigation';
import { action, onSuccess, Resource, state, Validator } from '#/state';
import {
  type BarAction,
  bindField,
  Card,
  ChoiceRow,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  ImgCaptcha,
  ImgCaptchaLogic,
  RadioGroup,
  Row,
  type SheetItem,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';

interface GiftSpec {
  /** The gifts that the user can choose from. */
  readonly load: Resource<readonly SheetItem<string>[]>;
  readonly missing: string;
  /** The text that is shown if the account has no gifts to give. */
  readonly none?: string;
  readonly send: Call<[what: string, gift: Gift], { readonly msg: string }>;
  readonly asks?: boolean;
  readonly done: string;
}

/** Gives a membership or a coupon to another user. The sender pays for the gift. */
export class GiftLogic extends PageLogic {
  @state accessor uid = '';
  @state accessor what: string | undefined = undefined;
  /** How the gift is paid: "1" from the balance, "11" with points. */
  @state accessor xffs = '1';
  @state accessor code = '';
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);
  readonly rules = new Validator({
    uid: () => !this.uid.trim() && t('请输入赠送UID！'),
    what: () => !this.what && this.gift.missing,
    code: () => !this.code.trim() && t('请输入验证码！'),
  });
  readonly gift!: GiftSpec;

  override onOpen(): void {
    onSuccess([this, this.gift.send], ({ fields }) => {
      if (fields.uid !== this.uid.trim()) return false;
      this.empty();
      return true;
    });
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { what, uid, xffs, code } = this;
    if (this.gift.asks && !(await this.whileOpen(showConfirm)(t('确定操作吗？')))) return;
    try {
      showAnswer(await this.gift.send(what!, { uid: uid.trim(), xffs, re_yzm: code.trim() }), this.gift.done);
    } catch (error) {
      // If no reply comes, the gift may still have been sent. Clears the form, so that another tap doesn't send a
      // second gift.
      if (error instanceof NoResponse) this.empty();
      throw error;
    } finally {
      // Each captcha picture is valid for a single request.
      if (!this.closeSignal.aborted) await this.picture.renew();
    }
  }

  private empty(): void {
    [this.uid, this.what, this.code] = ['', undefined, ''];
    this.rules.reset();
  }
}

interface GiftFormProps {
  readonly of: GiftLogic;
  readonly title: string;
  readonly action?: BarAction;
  /** The label of the row in which the user chooses the gift. */
  readonly name: string;
  readonly payWays: Readonly<Record<string, string>>;
}

export const GiftForm = ({ of: logic, title, action: help, name, payWays }: GiftFormProps) => (
  <FormPage title={title} action={help} submit={{ text: t('确定'), onTap: () => logic.submit() }}>
    <Card>
      <FieldRow of={logic} field="uid" kind="digits" label={t('赠送UID')} placeholder={t('请输入UID')} />
      <ChoiceRow
        label={name}
        choices={logic.gift.load}
        emptyText={logic.gift.none}
        value={logic.what}
        onChoose={(what) => (logic.what = what)}
        error={logic.rules.error('what')}
      />
      <FormRow label={t('消费方式')}>
        <RadioGroup choices={payWays} value={logic.xffs} onChoose={(xffs) => (logic.xffs = xffs)} />
      </FormRow>
    </Card>
    <Card>
      <FormRow
        label={t('验证码')}
        error={logic.rules.error('code')}
        below={
          <Row gap={10}>
            <Field
              {...bindField(logic, 'code')}
              kind="code"
              maxLength={6}
              placeholder={t('请输入验证码')}
              ariaLabel={t('验证码')}
            />
            <ImgCaptcha of={logic.picture} />
          </Row>
        }
      />
    </Card>
  </FormPage>
);

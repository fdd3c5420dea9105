import type { Gift } from '#/api/agents/agents';
import { getCharacterPicture } from '#/api/captcha';
import { Unanswered } from '#/base/failure';
import { t } from '#/base/texts';
import { PageLogic } from '#/navigation';
import { action, Loaded, Rules, state } from '#/state';
import {
  ask,
  type BarAction,
  bound,
  Card,
  Choose,
  ChoiceRow,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  ImgCaptcha,
  ImgCaptchaLogic,
  Row,
  say,
  type SheetItem,
  toast,
} from '#/ui';

interface GiftSpec {
  /** What can be given. */
  readonly load: Loaded<readonly SheetItem<string>[]>;
  readonly missing: string;
  /** Said when there is nothing to give. */
  readonly none?: string;
  readonly send: (what: string, gift: Gift) => Promise<{ readonly msg: string }>;
  readonly asks?: boolean;
  readonly done: string;
}

/** Gives another user something that the account pays for. */
export class GiftLogic extends PageLogic {
  @state accessor uid = '';
  @state accessor what: string | undefined = undefined;
  /** From the funds, or from the points. */
  @state accessor xffs = '1';
  @state accessor code = '';
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);
  readonly rules = new Rules({
    uid: () => !this.uid.trim() && t('请输入赠送UID！'),
    what: () => !this.what && this.gift.missing,
    code: () => !this.code.trim() && t('请输入验证码！'),
  });
  protected readonly gift!: GiftSpec;

  get choices(): Pick<GiftSpec, 'load' | 'none'> {
    return this.gift;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const { what, uid, xffs, code } = this;
    if (this.gift.asks && !(await this.own(ask)(t('确定操作吗？')))) return;
    try {
      say(await this.gift.send(what!, { uid: uid.trim(), xffs, re_yzm: code.trim() }), this.gift.done);
      this.empty();
    } catch (error) {
      // It may have been given: only who fills in the form anew gives it once more.
      if (error instanceof Unanswered) this.empty();
      throw error;
    } finally {
      // Each picture holds for one try.
      if (!this.closed.aborted) await this.picture.renew();
    }
  }

  private empty(): void {
    [this.uid, this.what, this.code] = ['', undefined, ''];
    this.rules.clear();
  }
}

interface GiftFormProps {
  readonly of: GiftLogic;
  readonly title: string;
  readonly action?: BarAction;
  /** What is chosen. */
  readonly name: string;
  readonly payWays: Readonly<Record<string, string>>;
}

export const GiftForm = ({ of: logic, title, action: help, name, payWays }: GiftFormProps) => (
  <FormPage title={title} action={help} submit={{ text: t('确定'), onTap: () => logic.submit() }}>
    <Card>
      <FieldRow of={logic} by="uid" kind="digits" name={t('赠送UID')} hint={t('请输入UID')} />
      <ChoiceRow
        name={name}
        choices={logic.choices.load}
        none={logic.choices.none}
        value={logic.what}
        onChoose={(what) => (logic.what = what)}
        wrong={logic.rules.wrong('what')}
      />
      <FormRow name={t('消费方式')}>
        <Choose choices={payWays} value={logic.xffs} onChoose={(xffs) => (logic.xffs = xffs)} />
      </FormRow>
    </Card>
    <Card>
      <FormRow
        name={t('验证码')}
        wrong={logic.rules.wrong('code')}
        below={
          <Row gap={10}>
            <Field {...bound(logic, 'code')} max={6} hint={t('请输入验证码')} label={t('验证码')} />
            <ImgCaptcha of={logic.picture} />
          </Row>
        }
      />
    </Card>
  </FormPage>
);

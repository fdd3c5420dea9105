import { useContext, useState } from 'preact/hooks';
import type { TargetRegistrar } from '#/api/transfers/out';
import { saveRegistrarAccount } from '#/api/transfers/registrar_accounts';
import { t, tServer } from '#/base/i18n';
import { openWebPage, PageContext, type PageScope, whileOpen } from '#/navigation';
import { action, state, Validator } from '#/state';
import {
  Card,
  FieldRow,
  FormRow,
  FormSheet,
  Link,
  showAnswer,
  showPicker,
  showSheet,
  Text,
  toast,
} from '#/ui';

/** Returns the name and the region, for example "云栖[中国]". */
export const registrarText = ({ mc, gj }: Pick<TargetRegistrar, 'mc' | 'gj'>): string =>
  tServer(`${mc}[${gj}]`);

interface AccountQuestion {
  readonly choices: readonly TargetRegistrar[];
  /** The registrar that is selected at first. By default none. */
  readonly first?: TargetRegistrar;
}

/**
 * Lets the user enter their account at another registrar. This account will receive the transferred domains. Resolves
 * to the registrar with the saved account, or to undefined if the user closes the sheet.
 */
export const editRegistrarAccount = (question: AccountQuestion): Promise<TargetRegistrar | undefined> =>
  showSheet<TargetRegistrar>(
    question.first?.xx ? t('修改转入账号') : t('新增转入账号'),
    (close) => <AccountFields {...question} onSaved={close} />,
    { height: 'content', ground: true },
  );

interface AccountFormProps extends AccountQuestion {
  readonly onSaved: (registrar: TargetRegistrar) => void;
}

export class AccountForm {
  @state accessor registrar: TargetRegistrar | undefined;
  @state accessor account: string;
  readonly rules = new Validator({
    registrar: () => !this.registrar && t('注册商不能为空！'),
    account: () => !this.account.trim() && t('账号信息不能为空！'),
  });

  constructor(
    readonly page: PageScope,
    private readonly props: AccountFormProps,
  ) {
    this.registrar = props.first;
    this.account = props.first?.xx ?? '';
  }

  async choose(): Promise<void> {
    const { choices } = this.props;
    if (choices.length === 0) return toast(t('暂无可选数据，请稍后重试！'));
    const chosen = await whileOpen(this.page, showPicker)(choices, {
      chosen: this.registrar,
      text: registrarText,
    });
    if (chosen && chosen !== this.registrar) [this.registrar, this.account] = [chosen, chosen.xx];
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const [registrar, xx] = [this.registrar!, this.account.trim()];
    showAnswer(await whileOpen(this.page, saveRegistrarAccount)(xx, registrar.zcs));
    this.props.onSaved({ ...registrar, xx });
  }
}

function AccountFields(props: AccountFormProps) {
  const sheet = useContext(PageContext);
  const [form] = useState(() => new AccountForm(sheet, props));
  const { registrar, rules } = form;
  const visit = () => openWebPage(registrar?.wz);
  return (
    <FormSheet submit={{ text: t('保存'), onTap: () => form.submit() }}>
      <Card>
        <FormRow label={t('注册商')} onTap={() => form.choose()} error={rules.error('registrar')}>
          {registrar ? registrarText(registrar) : <Text tone="hint">{t('请选择注册商')}</Text>}
        </FormRow>
        <FieldRow
          of={form}
          field="account"
          kind="email"
          label={t('转入账户')}
          placeholder={t('请输入账户')}
          lines={3}
          help={tServer(registrar?.sm ?? '')}
        />
        {registrar && (
          <FormRow label={t('网址')} below={<Link onTap={visit}>{t('点击跳转验证')}</Link>}>
            <Link underlined onTap={visit}>
              {registrar.wz}
            </Link>
          </FormRow>
        )}
      </Card>
    </FormSheet>
  );
}

import { useContext, useState } from 'preact/hooks';
import type { TargetRegistrar } from '#/api/transfers/out';
import { saveRegistrarAccount } from '#/api/transfers/registrar_accounts';
import { hkString, t } from '#/base/texts';
import { Here, own, type Place, toWeb } from '#/navigation';
import { action, Rules, state } from '#/state';
import { askWheel, Card, FieldRow, FormRow, FormSheet, Link, say, showSheet, Text, toast } from '#/ui';

/** "Registrar[region]". */
export const registrarText = ({ mc, gj }: Pick<TargetRegistrar, 'mc' | 'gj'>): string =>
  hkString(`${mc}[${gj}]`);

interface AccountQuestion {
  readonly choices: readonly TargetRegistrar[];
  /** The registrar to begin with. */
  readonly first?: TargetRegistrar;
}

/** Lets the user say which account at another registrar gets their domains; answers the registrar with it, once saved. */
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
  readonly rules = new Rules({
    registrar: () => !this.registrar && t('注册商不能为空！'),
    account: () => !this.account.trim() && t('账号信息不能为空！'),
  });

  constructor(
    private readonly sheet: Place,
    private readonly props: AccountFormProps,
  ) {
    this.registrar = props.first;
    this.account = props.first?.xx ?? '';
  }

  async choose(): Promise<void> {
    const { choices } = this.props;
    if (choices.length === 0) return toast(t('暂无可选数据，请稍后重试！'));
    const chosen = await own(this.sheet, askWheel)(choices, { chosen: this.registrar, text: registrarText });
    if (chosen) [this.registrar, this.account] = [chosen, chosen.xx];
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const [registrar, xx] = [this.registrar!, this.account.trim()];
    say(await own(this.sheet, saveRegistrarAccount)(xx, registrar.zcs));
    this.props.onSaved({ ...registrar, xx });
  }
}

function AccountFields(props: AccountFormProps) {
  const sheet = useContext(Here);
  const [form] = useState(() => new AccountForm(sheet, props));
  const { registrar, rules } = form;
  const visit = () => toWeb(registrar?.wz);
  return (
    <FormSheet submit={{ text: t('保存'), onTap: () => form.submit() }}>
      <Card>
        <FormRow name={t('注册商')} onTap={() => form.choose()} wrong={rules.wrong('registrar')}>
          {registrar ? registrarText(registrar) : <Text tone="hint">{t('请选择注册商')}</Text>}
        </FormRow>
        <FieldRow
          of={form}
          by="account"
          name={t('转入账户')}
          hint={t('请输入账户')}
          lines={3}
          advice={hkString(registrar?.sm ?? '')}
        />
        {registrar && (
          <FormRow name={t('网址')} below={<Link onTap={visit}>{t('点击跳转验证')}</Link>}>
            <Link underlined onTap={visit}>
              {registrar.wz}
            </Link>
          </FormRow>
        )}
      </Card>
    </FormSheet>
  );
}

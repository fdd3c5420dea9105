import { t } from '#/base/i18n';
import type { InputKind } from '#/base/input_kinds';
import { state } from '#/state/state';
import { Column } from '../basic/layout';
import { toast } from '../basic/screen';
import { showConfirm } from '../dialog/dialog';
import { showAnswer } from '../text/answer';
import { Field } from '../text/field';
import { CountDownButton } from './count_down_button';

/**
 * The ways in which users can prove that they own an account. A code is sent to the phone number or email address in
 * the first field.
 */
const KINDS = {
  typeRealName: {
    kinds: ['text', 'code'],
    first: '请输入您的账户所有者姓名',
    typed: true,
    second: '请输入您的账户所有者身份证号码',
  },
  typePhone: {
    kinds: ['phone'],
    first: '请输入手机号',
    code: '请输入手机验证码',
    missing: '请输入您的手机号',
  },
  typeEmail: { kinds: ['email'], first: '请输入邮箱', code: '请输入邮箱验证码', missing: '请输入您的邮箱' },
  typeNewEmail: {
    kinds: ['email'],
    first: '请输入您的新邮箱',
    typed: true,
    code: '请输入邮箱验证码',
    missing: '请输入您的新邮箱',
  },
  typeSecret: { kinds: ['text', 'text'], first: '请输入您的问题', second: '请输入您的问题答案' },
} as const satisfies Readonly<Record<string, Kind>>;

interface Kind {
  /** The kinds of text in the first and the second field: see `kind` of `Field`. */
  readonly kinds: readonly [first: InputKind, second?: InputKind];
  readonly first: string;
  /**
   * Whether the user types the first field. By default the field shows a value from the server, which the user can't
   * change.
   */
  readonly typed?: boolean;
  readonly second?: string;
  readonly code?: string;
  readonly missing?: string;
}

interface Verification {
  readonly kind: keyof typeof KINDS;
  readonly title: string;
  /** The server's information about the account: the masked phone number or email address, or the secret question. */
  readonly value?: string;
  /**
   * Sends a verification code. `typed` is the text of the first field, for example the new email address that gets the
   * code.
   */
  readonly sendCode?: (typed: string) => Promise<{ readonly code: number; readonly msg: string }>;
}

class Answers {
  @state accessor first = '';
  @state accessor second = '';
  @state accessor code = '';
}

/**
 * Asks the user to prove that they own the account. For support tickets. Resolves with undefined if the user closes the
 * dialog.
 */
export async function askVerification({ kind, title, value = '', sendCode }: Verification) {
  const answers = new Answers();
  if (kind !== 'typeNewEmail') answers.first = value;
  const shown = <Fields kind={KINDS[kind]} answers={answers} sendCode={sendCode} />;
  if (!(await showConfirm(shown, { title, ok: t('好的'), closeOnMaskTap: true }))) return undefined;
  return { first: answers.first.trim(), second: answers.second.trim(), code: answers.code.trim() };
}

interface FieldsProps {
  readonly kind: Kind;
  readonly answers: Answers;
  readonly sendCode: Verification['sendCode'];
}

function Fields({ kind, answers, sendCode }: FieldsProps) {
  const send = async () => {
    const typed = answers.first.trim();
    if (!typed) toast(`${t(kind.missing!)}！`);
    if (!typed || !sendCode) return false;
    const answer = await sendCode(typed);
    showAnswer(answer);
    return answer.code === 1;
  };
  const field = (name: keyof Answers, placeholder: string) => ({
    value: answers[name],
    placeholder: t(placeholder),
    maxLength: 200,
    onInput: (text: string) => {
      answers[name] = text;
    },
  });
  return (
    <Column gap={10} padding={[8, 0]}>
      <Field {...field('first', kind.first)} kind={kind.kinds[0]} disabled={!kind.typed} />
      {kind.code && (
        <Field
          {...field('code', kind.code)}
          kind={kind.kinds[0] === 'email' ? 'emailCode' : 'digits'}
          after={<CountDownButton text={t('获取验证码')} onTap={send} />}
        />
      )}
      {kind.second && <Field {...field('second', kind.second)} kind={kind.kinds[1]!} />}
    </Column>
  );
}

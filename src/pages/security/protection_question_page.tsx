/*
 * Collects a security question and its answer and sends them to the server. The user picks one of
 * the server's questions or the last choice, `OWN`, which makes `isOwn` true and so brings up a
 * field for the user's own wording. `submit` runs `rules` first and sends nothing while one of
 * them gives a message. After a successful request it announces the change, starts a refresh of
 * the user's overview and closes the page.
 */
import { getSecurityQuestions, setSecurityQuestion } from '#/api/security/protection';
import { hasInvisible } from '#/base/formats';
import { t, tServer } from '#/base/i18n';
import { protectionChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, ChoiceResource, derived, type LoadOptions, state, Validator } from '#/state';
import { Card, ChoiceResourceRow, FieldRow, FormPage, showAnswer, Text, toast } from '#/ui';

/** The value of the choice "自定义问题", with which the user writes the question. */
const OWN = 'qt';

async function loadQuestions(options: LoadOptions) {
  const { wt_list } = await getSecurityQuestions.with(options)();
  // The value keeps the server's wording and only the label is translated, so `submit` sends back
  // the text that the server knows.
  return [
    ...wt_list.map((question) => ({ value: question, label: tServer(question) })),
    { value: OWN, label: t('自定义问题') },
  ];
}

export class ProtectionQuestionLogic extends PageLogic {
  readonly questions = new ChoiceResource({ load: loadQuestions });
  @state accessor ownQuestion = '';
  @state accessor answer = '';

  /**
   * False while nothing is selected, since undefined never equals `OWN`.
   */
  @derived get isOwn(): boolean {
    return this.questions.selected?.value === OWN;
  }

  /**
   * A rule gives false if its input is fine and a message otherwise. `ownQuestion` counts only
   * while `isOwn` is true, so its hidden field can't block a submit.
   */
  readonly rules = new Validator({
    question: () => !this.questions.selected && t('请选择操作保护问题！'),
    ownQuestion: () => this.isOwn && !this.ownQuestion.trim() && t('请输入自定义问题！'),
    answer: () => {
      if (!this.answer.trim()) return t('请输入问题答案！');
      return hasInvisible(this.answer.trim()) && t('问题答案不能包含看不见的字符！');
    },
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { isOwn } = this;
    // `selected` can't be missing here, because the `question` rule has passed.
    const question = isOwn ? this.ownQuestion.trim() : this.questions.selected!.value;
    // The answer goes out trimmed, so " blue " is sent as "blue". The `answer` rule tests the same
    // trimmed text.
    showAnswer(await this.whileOpen(setSecurityQuestion)(question, this.answer.trim(), { isOwn }));
    protectionChanged.publish();
    // Not awaited, so the page closes without waiting for the refresh.
    void user.refreshOverview({ login: true });
    this.close();
  }
}

/** Sets the security question of the account. Its answer can lift the operation protection. */
export default page(ProtectionQuestionLogic, function ProtectionQuestionPage({ logic }) {
  return (
    <FormPage title={t('密保设置')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <Card>
        <ChoiceResourceRow
          of={logic.questions}
          label={t('密保问题')}
          placeholder={t('请选择操作保护问题')}
          error={logic.rules.error('question')}
        />
        {logic.isOwn && <FieldRow of={logic} field="ownQuestion" kind="text" label={t('自定义问题')} />}
        <FieldRow
          of={logic}
          field="answer"
          kind="text"
          label={t('问题答案')}
          placeholder={t('请填写您的密保答案')}
          help={t('非常重要，务必设置复杂并必牢记，账户安全的唯一保证。')}
        />
      </Card>
      <Card title={t('密保答案设置说明')}>
        <Text size={13} tone="subtitle">
          {t(
            '1、请认真设置以下密保问题和答案，并请牢记，如有遗忘，请及时进行修改；\n2、设置密保问题和答案后，您可以用于设置操作保护，系统为了保障您的账户安全将要求您回答相关问题；\n3、为了保护您的隐私，您以下设置的信息设置后不会出现在您的账户前台，并且我们承诺，绝对保证不会泄露客户任何信息，所以请您放心。',
          )}
        </Text>
      </Card>
    </FormPage>
  );
});

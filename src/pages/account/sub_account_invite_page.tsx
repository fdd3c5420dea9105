/*
 * Asks for an account id and a remark, and invites that account after the user has confirmed. The
 * form may start with values from the link, which is how a member row reopens it for a new
 * invitation. The result of the page tells the opener whether to reload its list.
 */
import { inviteSubAccount } from '#/api/account/sub_accounts';
import { t } from '#/base/i18n';
import type { Infer } from '#/base/record';
import { webLink } from '#/base/web_links';
import { page, PageLogic } from '#/navigation';
import { action, state, Validator } from '#/state';
import {
  Card,
  closeIfUnknown,
  Consent,
  ConsentCheckbox,
  escapeHtml,
  FieldRow,
  FormPage,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';
import type { SubAccountInviteParams } from './params';

/**
 * Invites another account to the user's account group. The page returns true if the list of members may have changed.
 */
export class SubAccountInviteLogic extends PageLogic<Infer<typeof SubAccountInviteParams>, boolean> {
  /**
   * Starting values from the link. The user can change both, so later steps read these fields and
   * not `args`.
   */
  @state accessor uid = this.args.uid;
  @state accessor remark = this.args.bz;
  readonly consent = new Consent(
    () => [{ text: t('《子账户协议》'), url: webLink('subAccountProtocolLink') }],
    () => t('请阅读并同意《子账户协议》'),
  );
  readonly rules = new Validator({
    // An id of blanks counts as missing. A false result means that the field is fine.
    uid: () => !this.uid.trim() && t('请输入邀请的账户ID'),
    consent: () => this.consent.missing,
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const uid = this.uid.trim();
    // The id is typed text, so it is escaped for the question. The request gets the plain, trimmed
    // id.
    const question = t('即将邀请账户{uid}进入您的账户组，是否确定？', { uid: escapeHtml(uid) });
    if (!(await this.whileOpen(showConfirm)(question, { title: t('温馨提示') }))) return;
    const inviting = this.whileOpen(inviteSubAccount)(uid, { bz: this.remark.trim() });
    // The pending request is handed over, not its reply, so that closeIfUnknown can close the page
    // if no reply comes. The line below is then not needed for the result.
    showAnswer(await closeIfUnknown(inviting, this));
    this.close(true);
  }
}

export default page(SubAccountInviteLogic, function SubAccountInvitePage({ logic }) {
  return (
    <FormPage
      title={t('邀请账户')}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <Card>
        <FieldRow of={logic} field="uid" label={t('账户ID')} kind="digits" />
        <FieldRow of={logic} field="remark" kind="text" label={t('备注')} />
      </Card>
    </FormPage>
  );
});

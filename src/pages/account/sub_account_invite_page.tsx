import { inviteSubAccount } from '#/api/account/sub_accounts';
import type { Of } from '#/base/record';
import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';
import { page, PageLogic } from '#/navigation';
import { action, orReload, Rules, state } from '#/state';
import { Agree, allRead, ask, Card, Consent, FieldRow, FormPage, plain, say, toast } from '#/ui';
import type { SubAccountInviteParams } from './params';

/** Asks another account to join the user's group. It hands back true when the list may have another member. */
export class SubAccountInviteLogic extends PageLogic<Of<typeof SubAccountInviteParams> | undefined, boolean> {
  @state accessor uid = this.args?.uid ?? '';
  @state accessor remark = this.args?.bz ?? '';
  readonly consent = new Consent(
    () => [{ text: t('《子账户协议》'), url: webLink('subAccountProtocolLink') }],
    () => t('请阅读并同意《子账户协议》'),
  );
  readonly rules = new Rules({
    uid: () => !this.uid.trim() && t('请输入邀请的账户ID'),
    consent: () => this.consent.missing,
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const uid = this.uid.trim();
    const question = t('即将邀请账户{uid}进入您的账户组，是否确定？', { uid: plain(uid) });
    if (!(await this.own(ask)(question, { title: t('温馨提示') }))) return;
    // After a lost reply, once the user has read of that, the list tells whether the account is invited.
    const inviting = this.own(inviteSubAccount)(uid, { bz: this.remark.trim() });
    say(await orReload(inviting, () => allRead().then(() => this.close(true))));
    this.close(true);
  }
}

export default page(SubAccountInviteLogic, function SubAccountInvitePage({ logic }) {
  return (
    <FormPage
      title={t('邀请账户')}
      consent={<Agree of={logic.consent} />}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <Card>
        <FieldRow of={logic} by="uid" name={t('账户ID')} hint={t('请输入账户ID')} kind="digits" />
        <FieldRow of={logic} by="remark" name={t('备注')} hint={t('请输入备注')} />
      </Card>
    </FormPage>
  );
});

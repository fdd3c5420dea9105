import {
  deleteRegistrantEmail,
  getRegistrantEmails,
  type NewTemplateChoices,
  sendEmailProof,
} from '#/api/registrants';
import { t } from '#/base/i18n';
import { type PageScope, stack, whileOpen } from '#/navigation';
import { action, derived, reloadIfUnknown, type Resource, state } from '#/state';
import { answerText, askText, escapeHtml, showActionSheet, showAlert, showAnswer, showConfirm } from '#/ui';
import { iconDelete } from '#/ui/pictures';

/** The email address for a new registrant template. Only verified addresses can be selected. */
export class TemplateEmails {
  @state private accessor taken = '';

  constructor(
    readonly page: PageScope,
    private readonly known: Resource<NewTemplateChoices>,
  ) {}

  /**
   * The address that the user has selected. By default the account's own address. Empty if neither address is verified.
   */
  @derived get chosen(): string {
    const { email = '', rzyx = [] } = this.known.value ?? {};
    return [this.taken, email].find((each) => rzyx.includes(each)) ?? '';
  }

  @action async choose(): Promise<void> {
    const { rzyx } = await this.known.getOrLoad();
    if (rzyx.length === 0) return this.add();
    const remove = (email: string) => {
      stack.back(); // closes the action sheet, which would still show the deleted address
      return this.remove(email);
    };
    const choices = rzyx.map((email) => ({
      value: email,
      label: email,
      icon: { picture: iconDelete, label: t('删除'), onTap: () => remove(email) },
    }));
    const email = await whileOpen(this.page, showActionSheet)(choices, {
      title: t('邮箱') + t('认证'),
      chosen: this.chosen,
    });
    if (email) this.taken = email;
  }

  /** Adds an address. The server sends an email with a link, which the user has to open. */
  @action async add(): Promise<void> {
    const typed = await whileOpen(
      this.page,
      askText,
    )({
      kind: 'email',
      shape: 'dialog',
      title: t('新增邮箱'),
      placeholder: t('请输入邮箱'),
      ok: t('发送验证'),
      validate: (text) => (text.trim() ? undefined : t('请输入邮箱')),
    });
    if (typed === undefined) return;
    const email = typed.trim();
    const answer = await whileOpen(this.page, sendEmailProof)(email);
    if (answer.zt === 1) return showAnswer(answer, t('未知错误'));
    const question = `${answerText(answer, t('未知错误'))}<br>[${t('邮箱')}：${escapeHtml(email)}]`;
    const isDone = await whileOpen(this.page, showConfirm)(question, {
      cancel: t('未验证'),
      ok: t('已完成验证'),
    });

    const { email: first, rzyx } = await whileOpen(this.page, getRegistrantEmails)();
    if (this.known.value) this.known.patch({ rzyx });
    else await this.known.refresh();
    if (rzyx.includes(first)) this.taken = first;
    if (isDone && !rzyx.includes(email))
      await showAlert(t('当前邮箱[{email}]并未验证，请尽快验证！', { email: escapeHtml(email) }));
  }

  @action async remove(email: string): Promise<void> {
    const question = t('您确定要删除邮箱[{email}]吗？', { email: escapeHtml(email) });
    if (!(await whileOpen(this.page, showConfirm)(question))) return;
    await reloadIfUnknown(whileOpen(this.page, deleteRegistrantEmail)(email), () => this.known.refresh());
    await this.known.refresh();
  }
}

import { changeMessageName } from '#/api/messages/conversations';
import { t } from '#/base/i18n';
import type { Infer } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { action, state, Validator } from '#/state';
import { Card, FieldRow, FormPage, toast } from '#/ui';
import type { NicknameSignatureUpdateParams } from './params';

export class NicknameSignatureUpdateLogic extends PageLogic<
  Infer<typeof NicknameSignatureUpdateParams>,
  boolean
> {
  @state accessor text = this.args.content;
  readonly rules = new Validator({ text: () => !this.text.trim() && t('请输入昵称') });

  @action async save(): Promise<void> {
    const { isNickname, uid } = this.args;
    // The message server can't save a signature. It would save the text as the user's name.
    if (!isNickname) return toast(t('暂不支持修改个性签名'));
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const isChanged = await changeMessageName(this.text.trim(), uid);
    if (isChanged === undefined) return toast(t('操作失败'));
    this.close(isChanged);
  }
}

/**
 * Changes the name that other users see in messages. The page can also show the user's signature, but can't save it.
 */
export default page(NicknameSignatureUpdateLogic, function NicknameSignatureUpdatePage({ logic }) {
  const { isNickname } = logic.args;
  return (
    <FormPage
      title={isNickname ? t('修改昵称') : t('修改个性签名')}
      submit={{ text: t('完成'), onTap: () => logic.save() }}
    >
      <Card>
        <FieldRow
          of={logic}
          field="text"
          kind="text"
          autoFocus
          placeholder={isNickname ? t('请输入昵称') : t('请输入简介内容')}
          lines={isNickname ? 1 : 10}
          maxLength={isNickname ? undefined : 200}
        />
      </Card>
    </FormPage>
  );
});

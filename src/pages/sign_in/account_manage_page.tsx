import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, state } from '#/state';
import { knownAccounts } from '#/storage';
import { Button, Card, Column, FormRow, Icon, Page, showConfirm, toast } from '#/ui';
import { avatar, iconDelete, iconSelectOnCircleFill } from '#/ui/pictures';
import { signIn, signInBiometry } from './routes';

type TbLoginUser = knownAccounts.KnownAccount;

export class AccountManageLogic extends PageLogic {
  @state accessor users: readonly TbLoginUser[] = [];
  @state accessor isEditing = false;

  override async onOpen(): Promise<void> {
    this.users = await knownAccounts.getAllAccounts();
  }

  /** In edit mode, going back only ends the edit mode. */
  override canLeave(): boolean {
    const { isEditing } = this;
    this.isEditing = false;
    return !isEditing;
  }

  /**
   * Opens the sign-in page for this account. The user must always sign in on that page, even if the device remembers
   * the password.
   */
  @action async signIn({ user_id: userId, account, is_remember, is_login }: TbLoginUser): Promise<void> {
    if (is_login === 1) return toast(t('当前账号已登录'));
    const known = await knownAccounts.findAccount(userId);
    if (known?.credential_id.trim()) void this.open(signInBiometry, { userId });
    else void this.open(signIn, { account: account || userId, isRemember: is_remember });
  }

  @action async removeUser(user: TbLoginUser): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确定删除该账号？')))) return;
    if (!(await knownAccounts.remove(user))) return toast(t('删除失败'));
    this.users = this.users.filter(({ id }) => id !== user.id);
  }
}

/** Lists the accounts that have signed in on this device. */
export default page(AccountManageLogic, function AccountManagePage({ logic }) {
  const { users, isEditing } = logic;
  return (
    <Page
      title={t('账户管理')}
      action={{
        text: isEditing ? t('完成') : t('编辑'),
        onTap: () => (logic.isEditing = !isEditing),
      }}
    >
      {users.length > 0 && (
        <Card>
          {users.map((user) => (
            <FormRow
              key={user.id}
              picture={avatar}
              label={`ID：${user.user_id}`}
              onTap={() => logic.signIn(user)}
            >
              {isEditing ? (
                <Button variant="bare" label={t('删除')} onTap={() => logic.removeUser(user)}>
                  <Icon of={iconDelete} size={16} />
                </Button>
              ) : (
                user.is_login === 1 && <Icon of={iconSelectOnCircleFill} size={16} color="var(--primary)" />
              )}
            </FormRow>
          ))}
        </Card>
      )}
      <Card>
        <Column align="center">
          <Button variant="link" onTap={() => open(signIn, { account: '' })}>
            {t('换个新账号登录')}
          </Button>
        </Column>
      </Card>
    </Page>
  );
});

/*
 * Lets the user see, add and delete saved accounts at registrars. The logic class holds one paged
 * list, and the page draws a card for each row and hands taps back to the logic. Adding ends with
 * a reload from the server, while deleting takes the row out locally by its id.
 */
import { getTargetRegistrars } from '#/api/transfers/out';
import {
  deleteRegistrarAccount,
  getRegistrarAccounts,
  type RegistrarAccount,
} from '#/api/transfers/registrar_accounts';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import { List, Page, RecordCard, showAnswer, showConfirm } from '#/ui';
import { editRegistrarAccount } from './registrar_account';

export class RegistrarAccountManageLogic extends PageLogic {
  readonly accounts = new PagedList({
    load: getRegistrarAccounts,
    key: ({ id }) => id,
  });

  @action async add(): Promise<void> {
    // The editor takes the registrar choices as an argument, so they are loaded before it opens.
    // If this request throws, the editor isn't shown.
    const choices = await this.whileOpen(getTargetRegistrars.with({ loading: '加载中...' }))(false);
    await this.whileOpen(editRegistrarAccount)({ choices });
    await this.accounts.refresh(); // always reloads: the account may be saved although the reply was lost
  }

  @action async remove({ id }: RegistrarAccount): Promise<void> {
    // If the user declines, nothing is sent.
    if (!(await this.whileOpen(showConfirm)(t('是否要删除当前账户信息？')))) return;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(deleteRegistrarAccount)(id), () => this.accounts.refresh()),
    );
    // Runs only if the awaited deletion didn't throw, so after an error the row stays in the list.
    this.accounts.remove(id);
  }
}

/** The user's accounts at other registrars. They receive domains that are transferred out. */
export default page(RegistrarAccountManageLogic, function RegistrarAccountManagePage({ logic }) {
  return (
    <Page title={t('已添加的账号')} action={{ text: t('新增账号'), onTap: () => logic.add() }}>
      <List
        of={logic.accounts}
        row={(account) => (
          <RecordCard
            title={tServer(account.zcs)}
            facts={[{ name: t('账户信息'), value: account.zhxx, wide: true }]}
            actions={[{ text: t('删除'), onTap: () => logic.remove(account) }]}
          />
        )}
      />
    </Page>
  );
});

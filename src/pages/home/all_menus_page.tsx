import type { MenuItem } from '#/api/home';
import { t } from '#/base/i18n';
import { page, PageLogic, stack } from '#/navigation';
import { openMenuItem } from '#/services/menu_links';
import { requireSignIn, user } from '#/services/user';
import { action } from '#/state';
import {
  askEither,
  Button,
  Column,
  Icon,
  IconGrid,
  Page,
  ResourcePart,
  Row,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { iconAdd, iconClose } from '#/ui/pictures';
import { ChosenMenus } from './chosen_menus';
import { entryOf } from './home_menus';

export class AllMenusLogic extends PageLogic {
  readonly menus = new ChosenMenus(this);

  override onOpen(): void {
    if (user.isSignedIn) void user.getOverview(); // loads `isAgent`: the menu has more entries for agents
  }

  /**
   * Loads the account and the menu. Returns whether the menu is loaded.
   * Without the menu, no entry would count as selected. Without the account, the entries for agents would be removed
   * from the selection.
   */
  private async loadMenu(): Promise<boolean> {
    await user.waitForSignIn();
    if (user.isSignedIn) await user.getOverview({ loading: '' });
    await this.menus.server.tryLoad();
    return this.menus.isHere;
  }

  @action async edit(): Promise<void> {
    await requireSignIn();
    if (await this.loadMenu()) this.menus.edit();
  }

  /** If the selection can't be stored, the page stays in edit mode. */
  @action async save(): Promise<void> {
    await requireSignIn(); // without a signed-in user, the selection would be stored for visitors
    if (!(await this.menus.archive())) toast(t('保存失败，请重试'));
  }

  @action async restore(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确定要重置我的应用吗？'), { ok: t('确认') }))) return;
    if ((await this.loadMenu()) && !(await this.menus.restore())) toast(t('保存失败，请重试'));
  }

  /**
   * Asks whether to save the changes before the page closes. If the user closes the dialog without an answer, the page
   * stays in edit mode.
   */
  override async canLeave(): Promise<boolean> {
    if (!this.menus.isEditing) return true;
    const wanted = await this.whileOpen(askEither)(t('是否保存已编辑的内容'));
    if (wanted) await this.save();
    return wanted === false || !this.menus.isEditing;
  }
}

export default page(AllMenusLogic, function AllMenusPage({ logic }) {
  const { menus } = logic;
  const { isEditing } = menus;
  const entries = (of: readonly MenuItem[], mark: 'add' | 'delete') =>
    of.map((entry) => ({
      ...entryOf(entry),
      mark: isEditing ? mark : undefined,
      onTap: () => (isEditing ? menus[mark](entry) : openMenuItem(entry)),
    }));
  const addition = {
    text: t('添加'),
    picture: <Icon of={iconAdd} size={28} color="var(--content)" />,
    onTap: () => logic.edit(),
  };
  const close = (
    <Button variant="bare" onTap={() => stack.back()} label={t('关闭')}>
      <Icon of={iconClose} size={24} />
    </Button>
  );
  return (
    <Page white title={isEditing ? t('管理我的应用') : t('全部')} start={isEditing ? close : undefined}>
      <Row gap={10} padding={[4, 16]}>
        <Text size={16} bold grow>
          {t('我的应用')}
        </Text>
        <Button variant="link" onTap={() => logic.restore()}>
          <Text size={12}>{t('恢复默认')}</Text>
        </Button>
        <Button size="chip" onTap={() => (isEditing ? logic.save() : logic.edit())}>
          {isEditing ? t('保存') : t('编辑')}
        </Button>
      </Row>
      <ResourcePart of={menus.server} height={400} skeleton={<MenuSkeleton />}>
        {() => (
          <>
            <Column padding={16}>
              <IconGrid of={[...entries(menus.prefs, 'delete'), ...(isEditing ? [] : [addition])]} />
            </Column>
            {menus.other.map(({ title, data }) => (
              <section key={title}>
                <Row padding={[4, 16]}>
                  <Text size={16} bold>
                    {t(title)}
                  </Text>
                </Row>
                <Column padding={16}>
                  <IconGrid of={entries(data, 'add')} />
                </Column>
              </section>
            ))}
          </>
        )}
      </ResourcePart>
    </Page>
  );
});

const MenuSkeleton = () => (
  <Column padding={16}>
    <IconGrid of={[]} coming={20} />
  </Column>
);

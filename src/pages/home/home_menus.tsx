import type { MenuItem } from '#/api/home';
import { t, tServer } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { open } from '#/navigation';
import { openMenuItem } from '#/services/menu_links';
import { Column, Icon, IconGrid, Image, ResourcePart } from '#/ui';
import { homeIconMenusMore } from '#/ui/pictures';
import type { ChosenMenus } from './chosen_menus';
import { allMenus } from './routes';

/**
 * Korvan's names for some entries. The server calls them "shop", but in Korvan sellers sign a contract instead of
 * opening a shop.
 */
const KORVAN_NAMES: Readonly<Record<string, string>> = { 我的店铺: '签约设置', 收藏的店铺: '收藏的卖家' };

/** Returns the text and the picture of a menu entry. */
export const entryOf = ({ name, icon }: MenuItem) => ({
  text: currentBrand() === 'korvan' ? (KORVAN_NAMES[name] ?? name) : tServer(name),
  picture: <Image src={`${webLink('homeMenuPath')}/${icon}`} size={28} placeholder={<i />} />,
});

/** The number of entries that the server selects for a new user. */
const USUAL = 7;

/** The menu entries that the user has selected, and a link to the page with all entries. */
export function HomeMenus({ of: menus }: { readonly of: ChosenMenus }) {
  const coming = (menus.prefs.length || USUAL) + 1;
  return (
    <Column padding={16}>
      <ResourcePart
        of={menus.server}
        height={Math.ceil(coming / 4) * 72 - 12}
        skeleton={<IconGrid of={[]} coming={coming} />}
      >
        {() => (
          <IconGrid
            of={[
              ...menus.prefs.map((entry) => ({ ...entryOf(entry), onTap: () => openMenuItem(entry) })),
              {
                text: t('更多/管理'),
                picture: <Icon of={homeIconMenusMore} size={28} />,
                onTap: () => open(allMenus),
              },
            ]}
          />
        )}
      </ResourcePart>
    </Column>
  );
}

import type { MenusItemModel, MenusSecModel } from '#/api/home/home';
import { webLink } from '#/base/links';
import { flavor } from '#/base/settings';
import { hkString, t } from '#/base/texts';
import { open, toNamed } from '#/navigation';
import type { Loaded } from '#/state';
import { Image, MenuGrid, Picture } from '#/ui';
import { homeIconMenusMore } from '#/ui/pictures';
import { manage } from './routes';

/** What sellers sign at Korvan, the server calls a shop. */
const KORVAN_NAMES: Readonly<Record<string, string>> = { 我的店铺: '签约设置', 收藏的店铺: '收藏的卖家' };

const entryName = ({ name }: MenusItemModel): string =>
  flavor() === 'koRvan' ? (KORVAN_NAMES[name] ?? name) : hkString(name);

export const entryOf = (entry: MenusItemModel) => ({
  name: entryName(entry),
  picture: <Image src={`${webLink('homeMenuPath')}/${entry.icon}`} size={28} before={<i />} />,
});

export function HomeMenus({
  of: menus,
}: {
  readonly of: Loaded<{ readonly data: readonly MenusSecModel[] }>;
}) {
  const entries = (menus.value?.data ?? []).flatMap(({ data }) => data.filter(({ isPrefs }) => isPrefs));
  return (
    <MenuGrid
      of={[
        ...entries.map((entry) => ({ ...entryOf(entry), onTap: () => toNamed(entry.link) })),
        {
          name: t('更多/管理'),
          picture: <Picture of={homeIconMenusMore} size={28} />,
          onTap: () => open(manage),
        },
      ]}
    />
  );
}

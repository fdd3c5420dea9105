import { expect, test } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { MenuSection } from '#/api/home';
import { user } from '#/services/user';
import { openSignedInDevice } from '../../../tests/device';
import { rememberSignIn } from '../../../tests/remember_sign_in';
import { buildMenuSections, ChosenMenus } from './chosen_menus';

const section = (title: string, ...entries: object[]) => MenuSection.parse({ title, data: entries });
const SERVER = [
  section(
    '我是卖家',
    { name: '排行', link: '/app/user/domain_price/dp_ranking_list' },
    { name: '活动', link: '/app/user/domain_price/supreme/supreme' },
    { name: '出售', link: 'sale', isPrefs: 1 },
  ),
  section('域名抢注', { name: '预订', link: 'order' }),
  section('域名抢注', { name: '其它', link: 'other' }),
];

test.each([
  [
    "the app adds its own entries to the server's menu, except those that the server has already sent",
    false,
    '活动 出售* 我收到的砍价 | 预订 | 其它',
  ],
  [
    'if the user is an agent, the app adds the entry for offline bids to the menu',
    true,
    '活动 出售* 我收到的砍价 | 预订 离线竞价设置 | 其它',
  ],
])('buildMenuSections(): %s', (_, isAgent, expected) => {
  const sections = buildMenuSections(isAgent, [], SERVER);
  const shown = sections.map(({ data }) =>
    data.map(({ name, isPrefs }) => name + (isPrefs ? '*' : '')).join(' '),
  );
  expect(shown.join(' | ')).toBe(expected);
});

test('if a menu entry is in two sections and selected in one of them, it counts as selected', () => {
  const twice = (a: number, b: number) => [
    section('我是卖家', { name: '续费', link: 'renew', isPrefs: a }),
    section('域名抢注', { name: '续费', link: 'renew', isPrefs: b }),
  ];
  const selected = (stored: readonly MenuSection[]) =>
    buildMenuSections(false, stored, SERVER.concat(twice(0, 0)))
      .flatMap(({ data }) => data)
      .some(({ name, isPrefs }) => name === '续费' && isPrefs);
  expect([selected(twice(1, 0)), selected(twice(0, 1)), selected(twice(0, 0))]).toEqual([true, true, false]);
});

test('a stored menu selection appears on every page and after a restart, but not for other accounts', async () => {
  const { sandbox } = await openSignedInDevice();
  const page = new AbortController();
  const opened = async () => {
    const menus = new ChosenMenus({ closeSignal: AbortSignal.any([page.signal]) });
    await menus.server.refresh();
    await expect.poll(() => menus.prefs.length).toBeGreaterThan(0);
    return menus;
  };
  const names = ({ prefs }: ChosenMenus) => prefs.map(({ name }) => name);
  try {
    await rememberSignIn(sandbox); // the account is known, but `user.overview` hasn't loaded yet
    user.isSignedIn = true;
    const [home, manage] = [await opened(), await opened()];
    const usual = names(home);
    const [first, added] = [manage.prefs[0]!, manage.other[0]!.data[0]!];
    manage.edit();
    manage.delete(first);
    manage.add(added);
    const changed = [...usual.slice(1), added.name];
    expect([names(manage), names(home)]).toEqual([changed, usual]);
    expect(manage.other.flatMap(({ data }) => data.map(({ name }) => name))).toContain(first.name);

    expect(await manage.archive()).toBe(true);
    await expect.poll(() => names(home)).toEqual(changed);
    user.overview = AccountOverview.parse({ uid: sandbox.world.trader.uid });
    expect(names(await opened())).toEqual(changed);
    const withoutMenu = new ChosenMenus({ closeSignal: page.signal });
    expect(await withoutMenu.restore(), 'the menu has not loaded yet').toBe(false);
    withoutMenu.edit();
    expect(await withoutMenu.archive(), 'an empty menu is not stored').toBe(false);
    expect(names(await opened())).toEqual(changed);

    await user.forget();
    expect(names(await opened()), 'a guest has a selection of their own').toEqual(usual);
    expect(await manage.restore()).toBe(true);
    user.isSignedIn = true;
    expect(names(await opened())).toEqual(changed);
    await manage.restore();
    await expect.poll(() => names(home)).toEqual(usual);
  } finally {
    page.abort();
    await user.forget();
    sandbox.stop();
  }
});

test('if a selected menu entry is in several sections, it appears only once among the selected entries', async () => {
  const { sandbox } = await openSignedInDevice();
  const page = new AbortController();
  const menus = new ChosenMenus({ closeSignal: page.signal });
  menus.server.value = [
    section('域名管理', { name: '续费', link: 'renew', isPrefs: 1 }, { name: '转入', link: 'into' }),
    section('常用', { name: '续费', link: 'renew' }),
  ];
  const shown = () =>
    [menus.prefs, ...menus.other.map(({ data }) => data)].map((all) => all.map(({ name }) => name).join(' '));
  await expect.poll(shown).toEqual(['续费', '转入', '续费']);
  menus.edit();
  menus.add(menus.other[1]!.data[0]!);
  expect(shown()).toEqual(['续费', '转入']);
  expect(await menus.archive()).toBe(true);
  expect(shown()).toEqual(['续费', '转入']);
  page.abort();
  sandbox.stop();
});

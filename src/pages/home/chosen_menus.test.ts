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
  ['entries of its own, each once', false, '活动 出售* 我收到的砍价 | 预订 | 其它'],
  ['one for agents', true, '活动 出售* 我收到的砍价 | 预订 离线竞价设置 | 其它'],
])('the app adds to the menu of the server %s', (_, isAgent, expected) => {
  const sections = buildMenuSections(isAgent, [], SERVER);
  const shown = sections.map(({ data }) =>
    data.map(({ name, isPrefs }) => name + (isPrefs ? '*' : '')).join(' '),
  );
  expect(shown.join(' | ')).toBe(expected);
});

test('an entry that stands in two sections stays chosen, whichever it was chosen in', () => {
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

test('a chosen menu is there on every page, and after a start', async () => {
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
    await rememberSignIn(sandbox); // the account itself has not loaded yet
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
    expect(await withoutMenu.restore(), 'nothing has come yet').toBe(false);
    withoutMenu.edit();
    expect(await withoutMenu.archive(), 'nothing was there to choose from').toBe(false);
    expect(names(await opened())).toEqual(changed);

    await user.forget();
    expect(names(await opened()), 'a guest has a choice of their own').toEqual(usual);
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

test('what several sections have stands among the chosen entries once', async () => {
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

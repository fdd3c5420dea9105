import { expect, test } from 'vitest';
import {
  type AdvancedFilter,
  chips,
  clearParts,
  FilterNode,
  fromSearch,
  NODE_TYPE,
  removeChip,
  setInput,
  setRangeSide,
  toggleOption,
  toSearch,
  withDescendants,
} from '#/base/filter/advanced_filter';
import type { FilterType } from '#/base/filter/filter_type';
import { loadSettings } from '#/base/settings';
import { readSettings } from '../../../host/settings';
import { captureRequests } from '../../../tests/capture_requests';
import { getAdvancedFilter } from './advanced_filter';
import { completeForm, successRecordForm, withMembers } from './filter_form';
import { OwnChoicesAnswer } from './own_choices';

const option = (key: string, value: string, action: number, children: object[] = []) => ({
  key,
  name: value || '不限',
  value,
  type: NODE_TYPE.option,
  action,
  children,
});
const choice = (key: string, values: readonly string[] = [], action = 10) => ({
  key,
  name: key,
  type: NODE_TYPE.options,
  children: [option(key, '', 1), ...values.map((value) => option(key, value, action))],
});
const input = (key: string, type: number, more: object = {}) => ({
  key,
  name: key,
  type,
  from: 1,
  to: 9,
  ...more,
});
const own = (key: string, ...children: object[]) => ({
  key,
  name: '自定义',
  type: NODE_TYPE.title,
  children,
});

/** Conditions of all types, including those that the app completes or removes. */
const FORM = [
  {
    name: '属性',
    children: [
      {
        ...choice('ymcd', ['1_3', '4_4', '_9', '6_']),
        attachment: own('ymcd', input('ymcd', NODE_TYPE.range)),
      },
      { ...choice('gc', ['1', '2', '3'], 30), attachment: own('gc', input('gc', NODE_TYPE.text)) },
      {
        ...choice('pr', ['5', '6']),
        children: [
          option('pr', '', 1),
          option('pr', '5', 30),
          option('pr', '6', 30),
          option('pr', '自定义', 60, [own('pr', input('pr', NODE_TYPE.wheels))]),
        ],
      },
      input('gjz_cha', NODE_TYPE.text, {
        children: [option('gjz_wz1', '1', 10), option('gjz_cha', 'x', 30), option('gjz_cha', 'y', 30)],
      }),
      input('gjz_chab', NODE_TYPE.text),
      input('jznl', NODE_TYPE.range, {
        attachment: { type: NODE_TYPE.boxes, children: [option('jzls', 'a', 30), option('jzls', 'b', 30)] },
      }),
      {
        key: 'lx',
        name: 'lx',
        type: NODE_TYPE.groups,
        children: [choice('lx', ['1', '2'], 20), choice('lx', ['3', '4'], 5), choice('ly', ['5'], 3)],
      },
      choice('sfba_1', ['1']),
      {
        ...choice('zc'),
        children: [option('zc', '1', 60, [choice('zc', ['2', '3'])]), option('zc', '4', 10)],
      },
      choice('pczcs', ['3_5', '4']),
    ],
  },
  {
    name: '管理',
    children: ['ymmb', 'ymfz', 'ymzt', 'ymzcs', 'ymhz', 'fenzu', 'sfbz', 'sclx'].map((key) => choice(key)),
  },
  {
    name: '时间相关',
    children: ['zcsj', 'scsj', 'jssj', 'pxsj', 'mjsj', 'gxsj', 'ifgx'].map((key) => choice(key, ['1'])),
  },
  { name: '排序', children: [choice('jgpx', ['2', '4', '6'])] },
  { name: '其他', children: [choice('gzsx', ['1']), choice('qt', ['1'])] },
].map(FilterNode.parse);

const labels = { 不限: '', 甲: 'a', 乙: 'b_1' };
const account = OwnChoicesAnswer.parse({
  xx: { ymmb: labels, ymzt: labels, ymzcs: labels, ymhz: labels, fenzu: labels, sfbz: labels, sclx: labels },
  ymfz: labels,
});
const NOW = new Date(2026, 2, 5);

const TYPES: readonly FilterType[] = [
  'rush',
  'bid',
  'onePrice',
  'myDomain',
  'myBid',
  'bidEnd',
  'onePriceShop',
  'onePriceSuccessRecord',
  'csz',
  'yxj',
  'ycs',
];
const formOf = (type: FilterType) =>
  completeForm(
    type === 'onePriceSuccessRecord' ? withMembers(successRecordForm(FORM, true), ['7', '8', '9']) : FORM,
    type,
    account,
    NOW,
  );

/**
 * Returns a generator of pseudo-random numbers from 0 to `below` - 1. The same `seed` always gives the same numbers.
 */
function numbers(seed: number) {
  let state = seed;
  return (below: number): number => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

test.each(TYPES)('fromSearch() restores all choices from the result of toSearch() for %s', (type) => {
  const menu = formOf(type);
  const parts = menu.flatMap(withDescendants);
  const next = numbers(TYPES.indexOf(type) + 1);
  const typed = () => ['', '3', '5', '12', 'a_b', '2,x', '3,2\n1', '自定义'][next(8)]!;
  const side = () => ['', '3', '2026-03-05'][next(3)]!;

  const change = (filter: AdvancedFilter): AdvancedFilter => {
    const part = parts[next(parts.length)]!;
    if (part.type === NODE_TYPE.text) return setInput(filter, part, typed());
    if (part.type === NODE_TYPE.range || part.type === NODE_TYPE.wheels)
      return setRangeSide(filter, part, next(2) ? 'up' : 'down', side());
    return part.type === NODE_TYPE.option
      ? toggleOption(filter, part)
      : next(20)
        ? filter
        : clearParts(filter, [part]);
  };

  let filter = fromSearch(menu, {});
  for (let i = 0; i < 120; i++) {
    filter = change(filter);
    const search = toSearch(filter);
    const again = fromSearch(menu, JSON.parse(JSON.stringify(search)) as Record<string, string>);
    expect(toSearch(again)).toEqual(search);
    expect(chips(again).map(({ key }) => key)).toEqual(chips(filter).map(({ key }) => key));
    // All typed values must be sent, and removing all chips must remove all conditions.
    const sent = Object.values(search).join();
    const ignored = [...filter.chosen].filter(
      ([{ type: kind }, value]) =>
        kind !== NODE_TYPE.option && !value.split('_').every((each) => sent.includes(each)),
    );
    expect(ignored).toEqual([]);
    const bare = chips(filter).reduce((now, { key }) => removeChip(now, key), filter);
    expect(toSearch(bare)).toEqual({});
  }
});

const optionsOf = (type: FilterType, key: string) =>
  formOf(type)
    .flatMap(({ children }) => children)
    .find((section) => section.key === key)
    ?.children.map(({ name, action }) => `${name}:${action}`)
    .join(' ');

test.each<[FilterType, string, string | undefined]>([
  ['myDomain', 'ymzt', '不限:1 甲:10 乙:10'],
  ['myBid', 'sclx', '不限:1 甲:20 乙:20'],
  ['myBid', 'ymzt', '不限:1'],
  [
    'bidEnd',
    'jssj',
    '不限:1 2026-03-05:10 2026-03-04:10 2026-03-03:10 2026-03-02:10 2026-03-01:10 2026-02-28:10 2026-02-27:10 2026-02-26:10 2026-02-25:10 2026-02-24:10 2026-02-23:10',
  ],
  [
    'bid',
    'jssj',
    '不限:1 大于30秒:10 大于60秒:10 小于15分:10 小于30分:10 小于60分:10 2026-03-05:10 2026-03-06:10 2026-03-07:10 2026-03-08:10 2026-03-09:10 2026-03-10:10',
  ],
  [
    'rush',
    'scsj',
    '不限:1 [所有]待删除(可预订):10 2026-03-05:10 2026-03-06:10 2026-03-07:10 2026-03-08:10 2026-03-09:10 [所有]已删除(未注册):10 2026-03-04:10 2026-03-03:10 2026-03-02:10 2026-03-01:10 2026-02-28:10 自定义:60',
  ],
  ['rush', 'jgpx2', '是:10'],
  ['myDomain', 'jgpx2', undefined],
  ['onePriceSuccessRecord', 'cjsj', '不限:1 今天:10 昨天:10 前天:10 本月:10 一年:10'],
  ['onePriceSuccessRecord', 'gzsx', undefined],
])('the filter for %s: the condition %s has the options %s', (type, key, options) => {
  expect(optionsOf(type, key)).toBe(options);
});

test("the filters for the user's own listings omit the conditions that don't apply to these listings", () => {
  const left = (type: FilterType) => {
    const keys = formOf(type).flatMap(({ children }) => children.map(({ key }) => key));
    return ['mjsj', 'gxsj', 'ifgx', 'qt'].filter((key) => keys.includes(key)).join(' ');
  };
  expect(['rush', 'csz', 'ycs', 'yxj'].map((type) => left(type as FilterType))).toEqual([
    'mjsj gxsj ifgx qt',
    'gxsj ifgx qt',
    'mjsj',
    '',
  ]);
});

test('the newest registration year in the filter is two years before the current year', () => {
  const years = optionsOf('rush', 'zcsj')!.split(' ');
  expect([years.length, years[1], years.at(-1)]).toEqual([21, '≤2024年:10', '≤2005年:10']);
});

test.each<[FilterType, brand: string, sent: string]>([
  ['rush', 'korvan', 'app/get_appjson lx=qz'],
  ['rush', 'sorvi', 'app/get_appjson lx=qzhk'],
  ['myDomain', 'sorvi', 'app/get_appjson lx=myymhk, user_ym/v_ym'],
  ['bidEnd', 'korvan', 'app/get_appjson lx=jjjs, user_main/v_jj'],
  ['yxj', 'sorvi', 'app/get_appjson lx=csz, user_ym/v_ym'],
  ['onePriceSuccessRecord', 'korvan', 'app/get_appjson lx=ykj, user_main/index_data, user_zu/v_userlb'],
])('getAdvancedFilter() for the list %s in the brand %s sends the requests %s', async (type, brand, sent) => {
  loadSettings(readSettings(brand));
  const all = await captureRequests(() => getAdvancedFilter(type), { data: FORM });
  expect(all.replace(/ page=.*/, '').replaceAll('\n', ', ')).toBe(sent);
});

test('completed sales can be filtered by the members of the account group', async () => {
  loadSettings(readSettings('korvan'));
  const membersOf = async (data: readonly object[]) => {
    let menu: readonly FilterNode[] = [];
    const load = async () => (menu = await getAdvancedFilter('onePriceSuccessRecord'));
    await captureRequests(load, { data, uid: ['', '7', '8'] });
    const found = menu
      .flatMap(withDescendants)
      .filter(({ key, type }) => key === 'zuuid' && type === NODE_TYPE.option);
    return found.map(({ name }) => name).join(' ');
  };
  expect(await membersOf(FORM)).toBe('否 是 不限 7 8');
  expect(await membersOf([{ name: '其他' }])).toBe('否 是 不限 7 8');
  expect(await membersOf([{ name: '排序' }])).toBe('');
});

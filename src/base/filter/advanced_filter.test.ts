import { expect, test } from 'vitest';
import {
  type AdvancedFilter,
  chips,
  clearParts,
  conditionDesc,
  FilterNode,
  fromSearch,
  removeChip,
  setInput,
  setRangeSide,
  toggleOption,
  toSearch,
  withDescendants,
} from './advanced_filter';

const option = (key: string, name: string, value: string, action = 10, children: object[] = []) => ({
  key,
  name,
  value,
  type: 5,
  action,
  children,
});
const FORM = [
  {
    name: 'page',
    children: [
      {
        key: 'price',
        name: 'price',
        type: 10,
        children: [
          option('price', 'any', '', 1),
          option('price', '≤10', '_10'),
          option('price', '10-20', '10_20'),
          option('price', '自定义', '自定义', 60, [
            { key: 'price', name: 'own', type: 1, children: [{ key: 'price', name: 'sides', type: 40 }] },
          ]),
        ],
      },
      {
        key: 'end',
        name: 'end',
        type: 10,
        children: [
          option('end', 'any', '', 1),
          ...['com', 'cn', 'net'].map((end) => option('end', end, end, 30)),
        ],
        attachment: {
          key: 'end',
          name: '自定义',
          type: 1,
          children: [{ key: 'end', name: 'typed', type: 30 }],
        },
      },
      {
        key: 'age',
        name: 'age',
        type: 40,
        attachment: {
          type: 20,
          children: [option('since', '建站', '1', 30), option('since', '备案', '2', 30)],
        },
      },
      {
        key: 'sclx',
        name: 'deleted',
        type: 10,
        children: [option('sclx', 'by all', '1', 20), option('sclx', 'here', '2', 20)],
      },
      { key: 'gjz_chab', name: 'without', type: 30 },
      { key: 'sfba_1', name: 'filed', type: 10, children: [option('sfba_1', 'yes', '1')] },
      {
        key: 'pczcs',
        name: 'not at',
        type: 10,
        children: [option('pczcs', 'x', '3_5'), option('pczcs', 'y', '4')],
      },
    ],
  },
  {
    name: 'order',
    children: [
      {
        key: 'jgpx',
        name: 'order',
        type: 10,
        children: [option('jgpx', 'by age', '2'), option('jgpx', 'by price', '4')],
      },
      { key: 'jgpx2', name: 'reversed', type: 10, children: [option('jgpx2', 'yes', '1')] },
      {
        key: 'kind',
        name: 'kinds',
        type: 60,
        children: ['a', 'b'].map((group) => ({
          name: group,
          type: 1,
          children: [
            option('kind', `${group}1`, `${group}1`, 20),
            option(`kind`, `${group}2`, `${group}2`, 20),
          ],
        })),
      },
    ],
  },
].map(FilterNode.parse);

/** Returns a node of the form: `price.≤10` is the option "≤10" of the condition "price". */
const part = (path: string) => {
  const [section, name = section] = path.split('.');
  const found = FORM.flatMap(({ children }) => children).find((each) => each.name === section)!;
  return withDescendants(found).find((each) => each.name === name)!;
};
type Step = (filter: AdvancedFilter) => AdvancedFilter;
const taps =
  (...paths: string[]): Step =>
  (filter) =>
    paths.reduce((now, path) => toggleOption(now, part(path)), filter);
const typed =
  (path: string, text: string): Step =>
  (filter) =>
    setInput(filter, part(path), text);
const sides =
  (path: string, down: string, up: string): Step =>
  (filter) =>
    setRangeSide(setRangeSide(filter, part(path), 'down', down), part(path), 'up', up);

const done = (steps: readonly Step[]) => steps.reduce((now, step) => step(now), fromSearch(FORM, {}));

test.each<[what: string, steps: Step[], search: object, chips: string]>([
  [
    'if the user taps a second option of a condition, it replaces the first option',
    [taps('price.≤10', 'price.10-20')],
    { price_1: '10', price_2: '20' },
    'price 10-20',
  ],
  ['a second tap on a chosen option clears the condition', [taps('price.≤10', 'price.≤10')], {}, ''],
  ['if the option "any" is chosen, no field is sent', [taps('price.≤10', 'price.any')], {}, ''],
  [
    'a typed range can have only a lower limit',
    [taps('price.≤10', 'price.自定义'), sides('price.sides', '5', '')],
    { price_1: '5' },
    'price “≥5”',
  ],
  [
    'the option "自定义" (custom range) sends nothing while the range is empty',
    [taps('price.自定义'), sides('price.sides', '', '')],
    {},
    '',
  ],
  [
    'if both limits of a range are cleared, no field is sent',
    [sides('age', '5', '9'), sides('age', '', '')],
    {},
    '',
  ],
  [
    'choosing an option clears the typed range',
    [taps('price.自定义'), sides('price.sides', '5', '9'), taps('price.≤10')],
    { price_2: '10' },
    'price ≤10',
  ],
  [
    'several options are sent in one field, in the order of the form',
    [taps('end.any', 'end.cn', 'end.com')],
    { end: 'com,cn' },
    'end com、cn',
  ],
  [
    'typed values replace the chosen options, and a value that was typed twice is sent once',
    [taps('end.cn'), typed('end.typed', 'org\nio，org,')],
    { end: 'org,io' },
    'end “org,io”',
  ],
  [
    'a chosen option replaces the typed values',
    [typed('end.typed', 'org'), taps('end.cn')],
    { end: 'cn' },
    'end cn',
  ],
  [
    'the checkboxes beside a range are sent in a separate field',
    [sides('age', '5', '9'), taps('age.建站', 'age.备案')],
    { age_1: '5', age_2: '9', since: '1,2' },
    'age “5-9”建站、备案',
  ],
  [
    'a typed text with "_", such as "foo_bar", is not split into two limits like the range "10_20"',
    [typed('without', 'foo_bar')],
    { gjz_chab: 'foo_bar', ymbhfs: '2' },
    'without “foo_bar”',
  ],
  [
    'the code of an excluded registrar, such as "3_5", is not split into two limits like the range "10_20"',
    [taps('not at.x')],
    { pczcs: '3_5' },
    'not at x',
  ],
  [
    'if the sort order is reversed, the app sends a code that is higher by 1',
    [taps('order.by age', 'reversed.yes')],
    { jgpx: '3', jgpx2: '1' },
    'order by age; reversed yes',
  ],
  [
    'a new option replaces the old option of the same condition, and keeps the other conditions',
    [taps('price.≤10', 'deleted.by all', 'deleted.here')],
    { price_2: '10', sclx: '2' },
    'price ≤10; deleted here',
  ],
  [
    'if a condition has several groups of options, only one option can be chosen in all groups together',
    [taps('kinds.a1', 'kinds.b2')],
    { kind: 'b2' },
    'kinds b2',
  ],
  [
    'if clearParts() gets the whole menu of a filter, it clears all conditions of the filter',
    [taps('price.≤10', 'kinds.a1'), (filter) => clearParts(filter, filter.menu)],
    {},
    '',
  ],
  [
    'removeChip() clears the condition of the chip, and keeps the other conditions',
    [taps('price.≤10', 'filed.yes'), (filter) => removeChip(filter, 'price')],
    { sfba_1: '1' },
    'filed yes',
  ],
])('the advanced filter sends the right fields and shows the right chips: %s', (_, steps, search, words) => {
  const filter = done(steps);
  const shown = (from: AdvancedFilter) =>
    chips(from)
      .map(({ text1, text2 }) => `${text1} ${text2}`)
      .join('; ');
  expect([toSearch(filter), shown(filter)]).toEqual([search, words]);

  const again = fromSearch(FORM, search as Record<string, string>);
  expect([toSearch(again), shown(again)]).toEqual([search, words]);
});

test('fromSearch() selects the options and fills in the inputs that belong to a saved search', () => {
  const open = (search: Record<string, string>) => {
    const filter = fromSearch(FORM, search);
    return [...filter.chosen].map(([{ name }, value]) => `${name}=${value}`).join(' ');
  };
  expect(open({ price_1: '10', price_2: '20' })).toBe('10-20=10_20');
  expect(open({ price_1: '10', price_2: '21,' })).toBe('自定义= sides=10_21');
  expect(open({ end: 'com,org' })).toBe('typed=com,org');
  expect(open({ pczcs: '3_5', unknown: '1' })).toBe('x=3_5');
});

test.each([
  ['10_', '“≥10”'],
  ['_20', '“≤20”'],
  ['10_20', '“10-20”'],
  ['15', '“15”'],
])('conditionDesc() shows the range %s as %s', (range, words) => {
  const age = part('age');
  expect(conditionDesc(setInput(fromSearch(FORM, {}), age, range), age)).toBe(words);
});

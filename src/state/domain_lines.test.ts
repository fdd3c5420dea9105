import { expect, test } from 'vitest';
import { Failure } from '#/base/failure';
import { linesLeftOut } from '#/base/topics';
import { DomainLines, mustBeDomain } from './domain_lines';

type Spec = Omit<ConstructorParameters<typeof DomainLines>[0], 'clearOn'>;

test.each<[string, Spec, string, string, string]>([
  ['blank lines do not count towards the limit `max`', { max: 3 }, 'a\n\nb\nc', 'a\n\nb\nc', 'a b c'],
  [
    'if more than `max` lines contain text, the blank lines and the lines after the limit are removed',
    { max: 2 },
    'a\n\n b \nc',
    'a\nb',
    'a b',
  ],
  ['a repeated line is sent once', {}, ' a \r\nA\nb', ' a \r\nA\nb', 'a b'],
  [
    'two spellings of the same domain count as a repeated line',
    {},
    '中文.cn\nxn--fiq228c.cn|1\nXN--FIQ228C.cn',
    '中文.cn\nxn--fiq228c.cn|1\nXN--FIQ228C.cn',
    '中文.cn xn--fiq228c.cn|1',
  ],
  [
    'with `duplicates` "exact", lines are different if the text after the domain differs in upper and lower case',
    { duplicates: 'exact' },
    'a|V\nA|V\na|v',
    'a|V\nA|V\na|v',
    'a|V a|v',
  ],
  [
    'with `duplicates` "all", repeated lines are sent as often as they were typed',
    { duplicates: 'all' },
    'a\nA\na',
    'a\nA\na',
    'a A a',
  ],
  ['a full-width "｜" separates the values in a line, just as "|" does', {}, 'a｜1\na|1', 'a｜1\na|1', 'a|1'],
  [
    'a tab separates values in a line without "|"',
    { columns: ['text', 'yuan'] },
    'a\tb\t1,200.00元\na|b\tc',
    'a\tb\t1,200.00元\na|b\tc',
    'a|b|1200 a|b\tc',
  ],
])('`DomainLines`: %s', (_, spec, typed, kept, sent) => {
  const lines = new DomainLines({ clearOn: 'nothing', ...spec });
  lines.setText(typed);
  expect([lines.text, lines.all.join(' ')]).toEqual([kept, sent]);
});

test.each([
  ['a.cn\r\n\n b.cn', undefined],
  ['a.cn\nb', '域名输入格式不正确,请删除多余换行！'],
  ['a.cn\u2028b.cn', '域名输入格式不正确,请删除多余换行！'], // not a line break: it would be sent as one domain
  ['', '请输入您要操作的域名！'],
])('`validate()` refuses an empty text and lines that are not domains: %j', (typed, wrong) => {
  const lines = new DomainLines({ clearOn: 'nothing', rule: mustBeDomain });
  lines.setText(typed);
  expect(lines.validate()).toBe(wrong);
});

test('if an amount is not a number, the message of `validate()` names the line, and `wrongLine` says where it is', () => {
  const lines = new DomainLines({ clearOn: 'nothing', columns: ['yuan'] });
  lines.setText('a.cn|\n\nb.cn|800|1.2万\nc.cn|1.2万\nd.cn|x');
  expect(lines.validate()).toBe('请输入正确的数字：c.cn|1.2万');
  const { start, end } = lines.wrongLine!;
  expect(lines.text.slice(start, end)).toBe('c.cn|1.2万');
});

test('`setText()` tells the user if it has left out domains, but not if it has left out only blank lines', () => {
  const told: number[] = [];
  linesLeftOut.subscribe((max) => told.push(max), new AbortController().signal);
  const lines = new DomainLines({ clearOn: 'nothing', max: 2 });
  lines.setText('a\nb\n\n');
  expect(told).toEqual([]);
  lines.setText('a\nb\nc');
  expect([told, lines.text]).toEqual([[2], 'a\nb']);
});

test('`importGroup()` replaces the text with the domains of a group, but only after they have loaded', async () => {
  const lines = new DomainLines({ clearOn: 'nothing', domains: ['a', 'xn--fiq228c.cn', 'c'], max: 2 });
  expect(lines.text, 'the initial domains are all kept, even if there are more than `max`').toBe(
    'a\n中文.cn\nc',
  );
  lines.setText('typed | 7');
  expect(lines.parts).toEqual([['typed', '7']]);
  const failed = lines.importGroup({ id: '7', name: 'seven' }, async () => {
    throw new Failure('offline');
  });
  expect(lines.isImporting).toBe(true);
  await expect(failed).rejects.toThrow('offline');
  expect([lines.text, lines.group, lines.isImporting]).toEqual(['typed | 7', undefined, false]);

  const count = await lines.importGroup({ id: '8', name: 'eight' }, async (id) => [
    'xn--fiq228c.cn',
    id,
    'c',
  ]);
  expect([count, lines.text, lines.group?.name]).toEqual([3, '中文.cn\n8', 'eight']);

  expect(await lines.importGroup({ id: '9', name: 'empty' }, async () => [])).toBe(0);
  expect([lines.text, lines.group?.name]).toEqual(['中文.cn\n8', 'eight']);
});

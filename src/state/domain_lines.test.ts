import { expect, test } from 'vitest';
import { Failure } from '#/base/failure';
import { DomainLines, invalidDomains } from './domain_lines';

type Spec = Omit<ConstructorParameters<typeof DomainLines>[0], 'clearOn'>;

test.each<[string, Spec, string, string, string]>([
  ['blank lines count for the limit', { max: 3 }, 'a\n\nb\nc', 'a\n\nb', 'a b'],
  ['or they do not', { max: 3, skipBlank: true }, 'a\n\nb\nc', 'a\n\nb\nc', 'a b c'],
  ['and leave when it is passed', { max: 2, skipBlank: true }, 'a\n\n b \nc', 'a\nb', 'a b'],
  ['a repeated line goes once', {}, ' a \r\nA\nb', ' a \r\nA\nb', 'a b'],
  [
    'however its domain is spelt',
    {},
    '中文.cn\nxn--fiq228c.cn|1\nXN--FIQ228C.cn',
    '中文.cn\nxn--fiq228c.cn|1\nXN--FIQ228C.cn',
    '中文.cn xn--fiq228c.cn|1',
  ],
  ['values may tell capitals apart', { duplicates: 'exact' }, 'a|V\nA|V\na|v', 'a|V\nA|V\na|v', 'a|V a|v'],
  ['each time', { duplicates: 'all' }, 'a\nA\na', 'a\nA\na', 'a A a'],
  ['a bar of the Chinese keyboard is a bar', {}, 'a｜1\na|1', 'a｜1\na|1', 'a|1'],
])('%s', (_, spec, typed, kept, sent) => {
  const lines = new DomainLines({ clearOn: 'nothing', ...spec });
  lines.setText(typed);
  expect([lines.text, lines.all.join(' ')]).toEqual([kept, sent]);
});

test.each([
  ['a.cn\r\n\n b.cn', undefined],
  ['a.cn\nb', '域名输入格式不正确,请删除多余换行！'],
  ['', '请输入您要操作的域名！'],
])('one line that is no domain is enough: %j', (typed, wrong) => {
  const lines = new DomainLines({ clearOn: 'nothing' });
  lines.setText(typed);
  expect(lines.validate(invalidDomains)).toBe(wrong);
});

test('a group replaces what was typed, as far as there is room; a failure leaves it', async () => {
  const lines = new DomainLines({ clearOn: 'nothing', domains: ['a', 'xn--fiq228c.cn', 'c'], max: 2 });
  expect(lines.text, 'what the page was opened with is never cut').toBe('a\n中文.cn\nc');
  lines.setText('typed | 7');
  expect(lines.parts).toEqual([['typed', '7']]);
  const failed = lines.importGroup({ id: '7', name: 'seven' }, async () => {
    throw new Failure('offline');
  });
  expect(lines.isImporting).toBe(true);
  await expect(failed).rejects.toThrow('offline');
  expect([lines.text, lines.group, lines.isImporting]).toEqual(['typed | 7', undefined, false]);

  const count = await lines.importGroup({ id: '8', name: 'eight' }, async (id) => ['a', id, 'c']);
  expect([count, lines.text, lines.group?.name]).toEqual([3, 'a\n8', 'eight']);
});

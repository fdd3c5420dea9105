/*
 * Checks how typed domains are counted by ending, hidden and shown again, and which names can be
 * ordered.
 */
import { expect, test } from 'vitest';
import { BackorderedDomains } from './backordered_domains';

const chips = ({ endings }: BackorderedDomains) =>
  endings.map(({ ending, size }) => `${ending}${size}`).join(' ');

test('if the user filters the typed domains by ending, such as ".com", the hidden domains come back when the filter is removed', () => {
  const domains = new BackorderedDomains(['a.com', 'b.cn'], [{ closeSignal: new AbortController().signal }]);
  // ` A.Com ` repeats `a.com`, `-a.com` starts with a hyphen, `x.y.com` would need the ending
  // `y.com`, and `d.example` has an unknown ending. Three domains remain: two with `.com` and one
  // with `.cn`.
  domains.setText('a.com\n A.Com \nb.cn\nx.y.com\n-a.com\nc.com \nd.example');
  expect(chips(domains)).toBe('3 .com2 .cn1');

  domains.show('.com');
  expect(domains.all).toEqual(['a.com', 'c.com']);
  domains.setText('c.com\ne.net');
  expect(chips(domains), 'a.com was deleted').toBe('3 .com1 .net1 .cn1');
  domains.show('');
  expect(domains.all).toEqual(['c.com', 'e.net', 'b.cn', 'x.y.com', '-a.com', 'd.example']);

  domains.turn();
  expect([domains.isBatch, domains.text]).toEqual([false, 'c.com']);
  domains.setText('f.com');
  domains.turn();
  expect(domains.all).toEqual(['f.com', 'e.net', 'b.cn', 'x.y.com', '-a.com', 'd.example']);
});

test.each([
  ['a-b.com', true],
  ['a--b.com', true],
  ['中文.CN', true],
  ['a_b.com', false],
  ['a-.com', false],
  ['a', false],
  ['.com', false],
  ['a.com.cn', true],
])('whether %s can be ordered: %s', (name, counts) => {
  // The name is passed twice, so a size of 1 also proves that a duplicate is counted once.
  const domains = new BackorderedDomains([name, name], [{ closeSignal: new AbortController().signal }]);
  expect(domains.endings[0]!.size).toBe(counts ? 1 : 0);
});

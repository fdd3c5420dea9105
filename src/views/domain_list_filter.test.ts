import { expect, test, vi } from 'vitest';
import type { JsonObject } from '#/base/record';
import { DomainListFilter } from './domain_list_filter';

const chip = (key: string) => ({ key, value: '1', text1: key, text2: '1' });

/** Creates a filter for a list. `sent` contains the searches that the filter has sent. */
function filtered(map: JsonObject, ...keys: string[]) {
  vi.useFakeTimers();
  const page = new AbortController();
  const sent: string[] = [];
  const filter = new DomainListFilter(
    { closeSignal: page.signal },
    {
      type: 'onePrice',
      start: { returnParams: { map, list: keys.map(chip) }, isFilter: true },
      search: (search) => sent.push(new URLSearchParams(search as Record<string, string>).toString()),
    },
  );
  const shown = () => filter.items.map(({ key }) => key).join(' ');
  return { filter, page, sent, shown };
}

test('if the user quickly removes several conditions, each disappears at once, and only one search is sent', () => {
  const { filter, sent, shown } = filtered(
    { ymcd_1: '2', ymcd_2: '5', jgpx: '4', jgpx2: '1', sfba_1: '1', ymhz: 'cn' },
    'ymcd',
    'jgpx',
    'jgpx2',
    'sfba_1',
    'ymhz',
    'own',
  );
  filter.remove('ymcd');
  filter.remove('jgpx'); // also removes `jgpx2`, which reverses the sort order in `jgpx`
  filter.remove('sfba_1');
  expect([shown(), sent]).toEqual(['ymhz own', []]);
  vi.advanceTimersByTime(300);
  expect(sent).toEqual(['ymhz=cn']);
});

test('if the user removes a filter condition and searches for a text within 300 ms, only one search is sent', () => {
  const { filter, page, sent, shown } = filtered(
    { ymhz: 'cn', ymcd: '3', gjz_cha: 'a' },
    'ymhz',
    'ymcd',
    'gjz_cha',
  );
  filter.remove('ymhz');
  filter.search('b,c');
  vi.advanceTimersByTime(300);
  expect([shown(), filter.items.at(-1)?.text2, sent]).toEqual([
    'ymcd gjz_cha',
    '”b,c“',
    ['ymcd=3&gjz_cha=b%2Cc'],
  ]);

  filter.remove('ymcd');
  page.abort();
  vi.advanceTimersByTime(300);
  expect(sent).toHaveLength(1);
});

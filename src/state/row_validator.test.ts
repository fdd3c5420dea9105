import { expect, test } from 'vitest';
import { PagedList } from './paged_list';
import { RowValidator } from './row_validator';

test('`validate()` scrolls to the first invalid row, and marks the first invalid field of each row', () => {
  const rows = Array.from({ length: 35 }, (_, i) => ({ id: String(i), fee: i === 30 ? '' : '1', price: '' }));
  const list = new PagedList({ rows, key: ({ id }) => id });
  const rules = new RowValidator(list, {
    fee: ({ id, fee }) => !fee && `fee ${id}`,
    price: ({ id, price }) => !price && `price ${id}`,
  });
  const marked = (id: number) =>
    (['fee', 'price'] as const).filter((field) => rules.isWrong(field, list.all[id]!));
  expect(marked(30)).toEqual([]);

  expect(rules.validate(list.all.slice(30))).toBe('fee 30');
  expect([list.scrollTarget?.key, marked(29), marked(30), marked(31)]).toEqual([
    '30',
    [],
    ['fee'],
    ['price'],
  ]);
  list.patch('30', { fee: '0' });
  expect(marked(30)).toEqual(['price']);
  list.patch('30', { price: '5' });
  expect([marked(30), rules.validate(list.all.slice(30, 31))]).toEqual([[], undefined]);
});

import { expect, test } from 'vitest';
import { readTyped } from './typed';

test.each([
  ['digits', '', '０12a', '012'],
  ['yuan', '0', '05', '5'],
  ['yuan', '1050', '050', '050'],
  ['yuan', '050', '2050', '2050'],
  ['yuan', '12', '1,200', '1200'],
  ['yuan', '0', '00', '0'],
  ['amount', '19', '19。', '19.'],
  ['amount', '19.5', '19.505', '19.50'],
  ['amount', '1.5', '1.5.5', '1.55'],
  ['amount', '0', '0.5', '0.5'],
  ['amount', '', '-3', '3'],
  ['amount', '', '.85', '0.85'],
  ['amount', '1.5', '.5', '0.5'],
  ['amount', '0.5', '02.5', '2.5'],
  ['phone', '', '１38', '138'],
  ['text', '0', '０1', '０1'],
])('a field for %s that held "%s" takes "%s" as "%s"', (kind, before, typed, taken) => {
  expect(readTyped(kind, typed, before)).toBe(taken);
});

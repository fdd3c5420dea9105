import { expect, test } from 'vitest';
import { state } from './state';
import { Validator } from './validator';

class Form {
  @state accessor name = '';
  @state accessor price = '';
  readonly rules = new Validator({
    name: () => !this.name && 'name missing',
    price: () => (this.price ? Number(this.price) < 20 && 'too cheap' : 'price missing'),
  });
}

test('`validate()` returns the first error, and marks each invalid field until it is valid', () => {
  const form = new Form();
  const wrong = () => [form.rules.error('name'), form.rules.error('price')];
  expect(wrong(), 'before the first check').toEqual([undefined, undefined]);
  expect(form.rules.validate()).toBe('name missing');
  expect(wrong()).toEqual(['name missing', 'price missing']);
  form.price = '3';
  expect(wrong()).toEqual(['name missing', 'too cheap']);
  form.name = 'a';
  form.price = '20';
  expect(wrong()).toEqual([undefined, undefined]);
  expect(form.rules.validate()).toBeUndefined();
  form.name = '';
  expect(wrong(), 'a field that becomes invalid again shows no error until the next check').toEqual([
    undefined,
    undefined,
  ]);
});

import { expect, test } from 'vitest';
import type { FieldProps } from './field';

test('a text field without a kind does not compile', () => {
  // @ts-expect-error: `kind` is missing. Fields that didn't say what they hold sent invisible characters.
  const field: FieldProps = { value: '', onInput: () => undefined, placeholder: '' };
  expect(field).not.toHaveProperty('kind');
});

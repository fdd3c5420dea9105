import { expect, test } from 'vitest';
import type { FieldProps } from './field';

test('a text field without a kind does not compile', () => {
  // @ts-expect-error: `kind` is missing. Without a kind, a field would send invisible characters that the user has
  // pasted.
  const field: FieldProps = { value: '', onInput: () => undefined, placeholder: '' };
  expect(field).not.toHaveProperty('kind');
});

import { expect, test } from 'vitest';
import { nameBasedUuid } from './device_id';

test('nameBasedUuid() returns the same UUID as other implementations', () => {
  expect(nameBasedUuid('a fixed name of a deployment')).toBe('69df0bf1-84a7-5bfc-a087-ff7c663e00ce');
});

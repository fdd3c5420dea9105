import { expect, test } from 'vitest';
import { nameBasedUuid } from './device_id';

test('a device without an id gets the UUID that other programs make of the same name', () => {
  expect(nameBasedUuid('a fixed name of a deployment')).toBe('69df0bf1-84a7-5bfc-a087-ff7c663e00ce');
});

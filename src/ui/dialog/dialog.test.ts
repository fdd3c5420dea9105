import { expect, test } from 'vitest';
import { stack } from '#/navigation/stack';
import { allRead, tell } from './dialog';

test('what lies below another page holds nothing up there, and is said again', async () => {
  const opened = () => void stack.show('page', () => undefined);
  opened();
  void tell('没有网络');
  opened();
  await allRead();

  void tell('没有网络');
  void tell('没有网络');
  expect(stack.entries.map(({ kind }) => kind)).toEqual(['page', 'dialog', 'page', 'dialog']);
});

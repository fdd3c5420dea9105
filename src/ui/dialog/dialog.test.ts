import { expect, test } from 'vitest';
import { stack } from '#/navigation/stack';
import { say } from '../text/say';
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

test('what was said right before is waited for when it has to be read', async () => {
  say({ msg: '已申请，<a href="/help">查看规则</a>' });
  const read = allRead().then(() => 'read');
  await new Promise(setImmediate);
  expect(stack.entries.at(-1)!.kind).toBe('dialog');
  expect(await Promise.race([read, Promise.resolve('unread')])).toBe('unread');
});

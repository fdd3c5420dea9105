import { expect, test } from 'vitest';
import { stack } from '#/navigation';
import { showAnswer } from './answer';

test('showAnswer() shows a message with a link in a dialog that stays open when the page closes', () => {
  const open = () => stack.show('page', () => undefined);
  void open();
  void open();
  showAnswer({ msg: '请先<a href="/app/recharge">充值</a>' });
  stack.page!.close();
  expect(stack.entries.map(({ kind }) => kind)).toEqual(['page', 'dialog']);
});

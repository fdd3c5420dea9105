import { expect, test } from 'vitest';
import { stack } from '#/navigation';
import { showAnswer } from './answer';

test('showAnswer() shows a message with a link in a dialog that stays open when the page closes', async () => {
  const open = () => stack.show('page', () => undefined);
  void open();
  void open();
  showAnswer({ msg: '请先<a href="/app/recharge">充值</a>' });
  stack.entries.at(-1)!.close();
  await expect.poll(() => stack.entries.map(({ kind }) => kind)).toEqual(['page', 'dialog']);
});

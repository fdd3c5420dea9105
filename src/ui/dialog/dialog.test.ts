import { expect, test } from 'vitest';
import { stack } from '#/navigation/stack';
import { showAnswer } from '../text/answer';
import { allAlertsRead, showAlert } from './dialog';

const openPage = () => void stack.show('page', () => undefined);
const kinds = () => stack.entries.map(({ kind }) => kind);

test('allAlertsRead() does not wait for alerts on covered pages', async () => {
  openPage();
  void showAlert('没有网络');
  openPage();
  await allAlertsRead();

  void showAlert('没有网络');
  void showAlert('没有网络');
  expect(kinds()).toEqual(['page', 'dialog', 'page', 'dialog']);
});

test('allAlertsRead() also waits for the alert of a showAnswer() call, even if this alert is not open yet', async () => {
  openPage();
  showAnswer({ msg: '已申请，<a href="/help">查看规则</a>' });
  const read = allAlertsRead().then(() => 'read');
  await new Promise(setImmediate);
  expect(kinds().at(-1)).toBe('dialog');
  expect(await Promise.race([read, Promise.resolve('unread')])).toBe('unread');
  stack.back();
  expect(await read).toBe('read');
});

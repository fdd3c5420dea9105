import { expect, test } from 'vitest';
import { stack } from '#/navigation/stack';
import { showAlert, showConfirm } from './dialog';

const openPage = () => void stack.show('page', () => undefined);
const kinds = () => stack.entries.map(({ kind }) => kind);

test('an alert that is already visible is not shown again, even if another page has opened below it', () => {
  openPage();
  void showAlert('没有网络');
  openPage();
  void showAlert('没有网络');
  expect(kinds()).toEqual(['page', 'page', 'dialog']);
  void showAlert('没有网络', { title: '付款' });
  expect(kinds()).toEqual(['page', 'page', 'dialog', 'dialog']);
  stack.close(() => true);
});

test('if the signal of a question is already aborted, the question does not open', async () => {
  expect(await showConfirm('确定？', { signal: AbortSignal.abort() })).toBe(false);
  expect(stack.entries).toEqual([]);
});

import { expect, test } from 'vitest';
import { addressOf, stack } from '#/navigation';
import type { ConversationParams } from '#/pages/messages/params';
import { conversationDetail } from '#/pages/messages/routes';
import { tab } from '#/pages/start/routes';
import { type Host, type HostEvent, type LocalNotification, setHost } from '#/platform/host';
import { handleExternalEvents } from './external_events';
import { showNotification } from './notifications';

const message = { id: 'm-99999999999', bt: '域名售出提醒', nr: { nr: '已售出' }, hhid: '7', hhlx: '1' };

test('a pushed message becomes a notification, and a tap on it opens the conversation once the main page is open', async () => {
  const shown: LocalNotification[] = [];
  let tap!: (event: HostEvent) => void;
  setHost({
    notify: async (notification: LocalNotification) => void shown.push(notification),
    listen: (take: typeof tap) => (tap = take),
  } as unknown as Host);
  await showNotification({ code: 1 });
  await showNotification({ code: 1, data: message });
  const text = { kind: '系统通知', title: '域名售出提醒', text: '已售出' };
  const [{ id, payload }] = shown as [LocalNotification];
  expect(shown).toEqual([{ ...text, id, payload }]);
  expect(id).toBeLessThan(2 ** 31);

  handleExternalEvents();
  const addresses = () => stack.entries.map(({ address }) => address);
  void stack.show('page', () => undefined, '/app/splash');
  for (const each of [payload, '', '[]']) tap({ type: 'notification', payload: each });
  await new Promise((later) => setTimeout(later));
  expect(addresses()).toEqual(['/app/splash']);

  void stack.show('page', () => undefined, tab.path);
  const args: ConversationParams = { id: '7', title: '域名售出提醒', hhlx: '1' };
  await expect.poll(addresses).toEqual(['/app/splash', tab.path, addressOf(conversationDetail, args)]);
  await conversationDetail.load(); // the page is open, but its code is still loading; the test must not end before that
});

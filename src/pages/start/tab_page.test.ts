import { expect, test, vi } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { serviceMessagesCounted, serviceMessagesRead, SocketEvent } from '#/base/topics';
import { open, stack } from '#/navigation';
import { user } from '#/services/user';
import { openSignedInDevice } from '../../../tests/device';
import { openPage } from '../../../tests/open_page';
import { mine } from '../account/routes';
import { home } from '../home/routes';
import { conversationList } from '../messages/routes';
import { TabLogic } from './tab_page';

test('if counting the unread service messages fails, the last number stays', async () => {
  const { sandbox } = await openSignedInDevice();
  const path = 'user_qt/huo_kfxx_wdsl';
  const told: number[] = [];
  const left = new AbortController();
  serviceMessagesCounted.subscribe((ofService) => told.push(ofService), left.signal);
  vi.spyOn(user, 'refreshOverview').mockResolvedValue();
  try {
    user.isSignedIn = true;
    user.overview = AccountOverview.parse({ kefudz: 'https://kf.example/' });
    const { logic } = openPage(TabLogic, undefined, '/app/tab');
    SocketEvent.messageUnreadCount.publish(3);
    await expect.poll(() => [logic.unread, ...told]).toEqual([5, 2]);

    sandbox.injectFaults(path, { loseReply: true });
    serviceMessagesRead.publish();
    await expect.poll(() => told).toHaveLength(2);
    expect([logic.unread, told]).toEqual([5, [2, 2]]);

    user.overview = AccountOverview.parse({});
    expect(logic.unread).toBe(3);
  } finally {
    left.abort();
    vi.restoreAllMocks();
    stack.close(() => true);
    await user.forget();
    sandbox.stop();
  }
});

test.each([
  ['home page', home],
  ['account page', mine],
  ['list of conversations', conversationList],
])('if a link opens the %s without the main page, the account loads', async (_, route) => {
  const { sandbox } = await openSignedInDevice();
  try {
    await user.setSignedIn();
    void open(route);
    await expect.poll(() => [user.overview?.uid, user.summary]).toEqual([100_168, expect.anything()]);
  } finally {
    stack.close(() => true);
    await user.forget();
    sandbox.stop();
  }
});

import { expect, test, vi } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { serviceMessagesCounted, serviceMessagesRead, SocketEvent } from '#/base/topics';
import { stack } from '#/navigation';
import { user } from '#/services/user';
import { openSignedInDevice } from '../../../tests/device';
import { openPage } from '../../../tests/open_page';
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
    stack.close(() => true);
    sandbox.stop();
  }
});

import { expect, test, vi } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { serviceMessagesCounted, serviceMessagesRead, SocketEvent } from '#/base/topics';
import { stack } from '#/navigation';
import { user } from '#/services/user';
import { openPage } from '../../../tests/open_page';
import { roadToSandbox } from '../../../tests/road';
import { TabLogic } from './tab_page';

test('what is unread stays when the server says nothing, and counts only with a customer service to open', async () => {
  const { sandbox } = await roadToSandbox();
  const path = 'user_qt/huo_kfxx_wdsl';
  const told: number[] = [];
  const left = new AbortController();
  serviceMessagesCounted.follow((ofService) => told.push(ofService), left.signal);
  vi.spyOn(user, 'refreshOverview').mockResolvedValue();
  try {
    user.isLogin = true;
    user.overview = AccountOverview.of({ kefudz: 'https://kf.example/' });
    const { logic } = openPage(TabLogic, undefined, '/app/tab');
    SocketEvent.messageUnreadCount.send(3);
    await expect.poll(() => [logic.unread, ...told]).toEqual([5, 2]);

    sandbox.next(path, { loseReply: true });
    serviceMessagesRead.send();
    await expect.poll(() => told).toHaveLength(2);
    expect([logic.unread, told]).toEqual([5, [2, 2]]);

    user.overview = AccountOverview.of({});
    expect(logic.unread).toBe(3);
  } finally {
    left.abort();
    stack.close(() => true);
    sandbox.stop();
  }
});

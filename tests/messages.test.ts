import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { stack } from '#/navigation';
import { socketClient } from '#/network/socket';
import { AuctionHallLogic } from '#/pages/auctions/auction_hall_logic';
import { ConversationDetailLogic } from '#/pages/messages/conversation_detail_page';
import { ConversationListLogic } from '#/pages/messages/conversation_list_page';
import { MessageSettingLogic } from '#/pages/messages/message_setting_page';
import { user } from '#/services/user';
import { operations, tellHall } from '../sandbox/endpoints/messages/messages';
import { refused } from '../sandbox/reply';
import type { Sandbox } from '../sandbox/sandbox';
import type { Conversation } from '../sandbox/world/messages';
import { openSandboxDevice, signIn } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { rememberSignIn } from './remember_sign_in';

let sandbox: Sandbox;
let toasts: readonly string[];
const over = new AbortController();
beforeAll(async () => {
  ({ sandbox, toasts } = await openSandboxDevice());
  await signIn();
  await rememberSignIn(sandbox);
});
afterEach(() => stack.close(() => true));
afterAll(() => {
  over.abort();
  sandbox.stop();
});

test('if the auction hall or a conversation opens before the web-socket has connected, its messages load after the connection', async () => {
  const [, notices] = sandbox.world.trader.conversations;
  const { logic: hall } = openPage(AuctionHallLogic, undefined);
  const { logic } = openPage(ConversationDetailLogic, { id: '2', title: '', hhlx: '2' });
  const loading = logic.messages.refresh();
  const screen = { dismissSocketReconnectFailed: () => undefined };
  socketClient.initialize(screen as Parameters<typeof socketClient.initialize>[0], over.signal);
  await loading;
  const newest = () => logic.shown.at(-1)!.id;
  expect([logic.shown.length, newest()]).toEqual([10, String(notices!.messages.at(-1)!.id)]);
  await expect.poll(() => notices!.unread).toBe(0);
  await logic.older();
  expect([logic.shown.length, newest()]).toEqual([20, String(notices!.messages.at(-1)!.id)]);
  await expect.poll(() => hall.feed.shown.length).toBeGreaterThan(0);
});

test('if the history of the auction hall fails to load, the page still shows new messages', async () => {
  const history = vi.spyOn(operations, 'get_kjhf_list').mockReturnValue(refused('系统繁忙'));
  const { feed } = openPage(AuctionHallLogic, undefined).logic;
  await expect.poll(() => feed.hasHistory).toBe(true);
  tellHall(sandbox.world, { uid: 7, name: 'A', text: '大家好' });
  await expect.poll(() => feed.shown.map(({ notice }) => notice.nr?.nr)).toEqual(['大家好']);
  history.mockRestore();
});

test('if the app has no page for a conversation, the conversation is marked as read, and its messages are kept', async () => {
  const conversations = sandbox.world.trader.conversations as Conversation[];
  const { messages } = conversations[0]!;
  const talk: Conversation = { id: 3, kind: 3, name: '群聊', unread: 4, messages: [...messages] };
  conversations.push(talk);
  const { logic } = openPage(ConversationListLogic, undefined);
  await logic.conversations.refresh();
  expect(logic.conversations.rows).toMatchObject([{ hhmc: '系统消息' }, { hhmc: '通知消息' }]);
  await expect.poll(() => talk.unread).toBe(0);
  expect(talk.messages).toEqual(messages);
});

test('the list of conversations loads without a message if no user is signed in, or if the account fails to load', async () => {
  await user.forget();
  sandbox.log.length = 0;
  const { logic } = openPage(ConversationListLogic, undefined);
  await logic.conversations.refresh();
  expect(sandbox.formsOf('user_main/app_index')).toEqual([]);
  await user.setSignedIn();
  sandbox.injectFaults('user_main/app_index', { refuse: '系统维护' });
  await logic.conversations.refresh();
  expect([logic.conversations.rows.length, toasts]).toEqual([2, []]);
});

test('if a link opens the list of conversations, the list contains the customer service', async () => {
  await user.setSignedIn();
  user.overview = undefined;
  const reply = { body: JSON.stringify({ code: 1, data: { kefudz: 'https://kf.example/' } }) };
  sandbox.injectFaults('user_main/app_index', reply, reply); // the page and its list can both load the account
  const { logic } = openPage(ConversationListLogic, undefined);
  await logic.conversations.refresh();
  expect(logic.conversations.rows[0]).toBe('service');
});

test('a notification switch changes only after the server has accepted the change', async () => {
  const { logic } = openPage(MessageSettingLogic, undefined);
  await logic.kinds.refresh();
  const [first] = logic.kinds.value!;
  const said = mockDialogs();
  await logic.toggle({ ...first!, id: 999 });
  expect([said.at(-1), logic.kinds.value![0]]).toEqual(['操作失败', first]);
  await logic.toggle(first!);
  expect([said.at(-1), logic.kinds.value![0]!.tzzt]).toEqual(['竞价通知已关闭', 0]);
});

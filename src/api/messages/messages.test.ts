/*
 * Runs the message calls against a sandbox server that all tests share, then checks the pure
 * helpers for links and notification ids. The order matters: the first test needs a socket client
 * that isn't connected yet, and the second one connects it. Within the second test, each step
 * builds on the unread counts and settings that the earlier steps have left on the server.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { loadSettings, settings } from '#/base/settings';
import { socketClient } from '#/network/socket';
import type { Sandbox } from '../../../sandbox/sandbox';
import { openSandboxDevice } from '../../../tests/device';
import { rememberSignIn } from '../../../tests/remember_sign_in';
import { sayInHall } from '../auctions/hall';
import { getMessageProfile, getNoticeSettings, getUnreadCount, setNoticeSetting } from './account';
import {
  ArrivedMessageAnswer,
  changeMessageName,
  ConversationKind,
  getConversations,
  getMessages,
  notificationId,
  readAllMessages,
  readConversation,
  siteLink,
} from './conversations';

let sandbox: Sandbox;
/**
 * Its signal is passed to `socketClient.initialize`. `afterAll` aborts it before it stops the
 * sandbox.
 */
const over = new AbortController();
beforeAll(async () => {
  ({ sandbox } = await openSandboxDevice());
});
afterAll(() => {
  over.abort();
  sandbox.stop();
});

// Without a reply there is no code 1, so the unread count is `undefined` and not 0: callers can
// then keep their previous number.
test('without a connection to the message server, every call returns an empty result', async () => {
  expect(await getUnreadCount()).toBeUndefined();
  expect(await readAllMessages()).toBe(false);
  expect(await getConversations()).toMatchObject({ code: 0, data: [] });
  expect(await sayInHall('hello')).toMatchObject({ code: 0, data: null });
});

test('messages and their settings are loaded and changed over the web-socket', async () => {
  const uid = await rememberSignIn(sandbox);
  const screen = { dismissSocketReconnectFailed: () => undefined };
  socketClient.initialize(screen as Parameters<typeof socketClient.initialize>[0], over.signal);
  // The connection needs time, and until then the count is `undefined`, so the call is repeated
  // until the 8 unread messages are reported.
  await expect.poll(getUnreadCount).toBe(8);

  const [system, notices] = (await getConversations()).data;
  expect(system).toMatchObject({ hhlx: 1, wds: 1, gxnr: { nr: expect.any(String) } });
  const page = await getMessages(String(notices!.id), ConversationKind.notice, 2);
  expect(page.data).toMatchObject({ count: 60, hhlx: 2 });
  expect(page.data!.data).toHaveLength(10);
  // The newest entry of the log is the request of `getMessages`, so no other call may come between
  // the two.
  const sent = sandbox.messages.log.at(-1)!;
  expect(Object.keys(sent).join(' ')).toBe(
    'which sbtoken sblx sbxx appxx xxtoken hhlx page wds xxid hhid czlx',
  );
  // `wds` is the text "null", while `xxid` is a real null.
  expect(sent).toMatchObject({ hhlx: '2', page: '2', wds: 'null', xxid: null, hhid: '2' });

  // Reading this conversation lowers the count from 8 to 1, so 7 of the unread messages were in
  // it. The last one is only cleared by `readAllMessages`.
  expect(await readConversation(ConversationKind.notice, '2')).toBe(true);
  expect(await getUnreadCount()).toBe(1);
  expect(await readConversation(ConversationKind.notice, 'x')).toBe(false);
  expect(await readAllMessages()).toBe(true);
  expect(await getUnreadCount()).toBe(0);

  expect(await changeMessageName('新名字', uid)).toBe(true);
  expect((await getMessageProfile()).data).toMatchObject({ uid: Number(uid), nc: '新名字' });
  const [first] = (await getNoticeSettings()).data;
  // Flips the setting, whatever its first value is. If `tzzt` was 1, the request sends "0", the
  // reply contains the text "0", and the reloaded list contains the number 0.
  const set = await setNoticeSetting(first!.tzzt !== 1, first!.id);
  expect(set).toMatchObject({ code: 1, data: { tzzt: String(1 - first!.tzzt) } });
  expect((await getNoticeSettings()).data[0]).toEqual({ ...first, tzzt: 1 - first!.tzzt });
});

// The second parse gets `data` as JSON text instead of an object, and must return the same values
// as the first.
test('a pushed message can be stored as JSON and parsed again', () => {
  const { data } = ArrivedMessageAnswer.parse({
    data: { bt: '售出', hhid: 2, nr: { ym: 'a.cn', url: '//x' }, tu: null },
  });
  expect(ArrivedMessageAnswer.parse({ data: JSON.stringify(data) }).data).toEqual(data);
});

// `siteLink` removes just one leading slash. "///other.example/x" still starts with two, which
// would name another host without the prefix "./". With the prefix, they are part of the path.
test.each([
  ['/xy/1.htm', 'https://api.example/xy/1.htm'],
  ['xy/1.htm?a=1', 'https://api.example/xy/1.htm?a=1'],
  ['@other.example/x', 'https://api.example/@other.example/x'],
  ['///other.example/x', 'https://api.example///other.example/x'],
  ['', 'https://api.example/'],
])('siteLink(): the link "%s" stays on the registrar\'s site', (url, page) => {
  loadSettings({ ...settings, API_URL: 'https://api.example' });
  expect(siteLink({ url })).toBe(page);
});

// The id is reduced modulo 2^31: 2147483649 is 2^31 + 1 and becomes 1. The last id is too long for
// an exact `Number`, so it only gives this result if it is reduced as a `BigInt`.
test.each([
  ['12', 12],
  ['', 0],
  ['2147483649', 1],
  ['98765432109876543210', 1_697_021_674],
])('notificationId(): the message id "%s" becomes %i', (id, number) => {
  expect(notificationId({ id })).toBe(number);
});

/*
 * Runs a `SocketClient` against the sandbox's message server, over real sockets but with a fake
 * clock, and checks how it signs in, reconnects and reports trouble. Before each test, the socket
 * functions of `host` are wrapped to count pending work, and the timers are faked before the
 * client is created. Tests usually call `signIn` and `start`, cause a fault in the sandbox or in
 * `host`, move time with `advanceClock`, and compare the message log. Reading the log with `sent`
 * empties it, so a bare `sent()` discards what came before the interesting part.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonObject } from '#/base/record';
import { settings } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { SocketEvent, socketLogged } from '#/base/topics';
import { isForeground, isOnline } from '#/platform/device';
import { host, HostError, type HostEvent } from '#/platform/host';
import { currentAccount, knownAccounts, preferences } from '#/storage';
import { aesEncrypt, ServerKey } from '../../sandbox/ciphers';
import { openOperations } from '../../sandbox/endpoints/messages/messages';
import type { Sandbox } from '../../sandbox/sandbox';
import type { Account } from '../../sandbox/world';
import { SeededRandom } from '../../sandbox/world/random';
import { openSandboxDevice } from '../../tests/device';
import { rememberSignIn } from '../../tests/remember_sign_in';
import { SocketClient, type SocketReconnectFailure } from './socket';

/**
 * Saved before any test fakes the timers. `advanceClock` needs real time to pass while the fake
 * clock stands still, or the sockets would get no chance to deliver anything.
 */
const realTimeout = globalThis.setTimeout;
/** The number of connections and messages that the sandbox hasn't answered yet. */
let pendingMessages = 0;

/**
 * Advances the fake clock in steps. The sockets are real, so after each step this function waits until no message is
 * pending.
 */
async function advanceClock(ms: number, step = 1_000): Promise<void> {
  // The last step is shortened: 2,500 ms in steps of 1,000 become 1,000, 1,000 and 500. Replies
  // arrive between the steps, so a timer that a reply starts begins at the end of a step. Tests
  // that need closer timing pass a smaller `step`.
  for (let turned = 0; turned < ms; turned += step) {
    await vi.advanceTimersByTimeAsync(Math.min(step, ms - turned));
    // Nothing may be pending for three real ticks in a row, because a reply often makes the client
    // send the next message. After 100 ticks the wait ends anyway, so a message that is never
    // answered can't hang the test.
    for (let quiet = 0, waited = 0; quiet < 3 && waited < 100; waited++) {
      await new Promise((rested) => realTimeout(rested, 1));
      quiet = pendingMessages > 0 ? 0 : quiet + 1;
    }
  }
}

/** Counts the pending connections and messages. */
function watchSockets(): void {
  // The originals are taken before they are replaced; otherwise the wrappers would call
  // themselves.
  const [open, send] = [host.openSocket.bind(host), host.sendToSocket.bind(host)];
  pendingMessages = 0;
  host.openSocket = (request) => {
    pendingMessages++;
    return open(request).finally(() => pendingMessages--);
  };
  // A message stays pending after it was sent, until some text arrives. If sending fails, the
  // count goes down when the socket closes or with a later text.
  host.sendToSocket = (message) => {
    pendingMessages++;
    return send(message);
  };
  host.listen(({ type }) => {
    // Replies to the messages of a closed socket can't come any more. Messages that the server
    // pushes on its own also lower the count, so it must be kept from going below zero, where it
    // would hide the next pending message.
    if (type === 'socket-closed') pendingMessages = 0;
    if (type === 'socket-text' && pendingMessages > 0) pendingMessages--;
  });
}

let sandbox: Sandbox;
let client: SocketClient;
let over: AbortController;
let asked: SocketReconnectFailure[];
/**
 * `push` returns the new length, so the mock records the failure and returns true, as if the
 * question had been shown.
 */
const screen = {
  toast: vi.fn(),
  showNotification: vi.fn(),
  showSocketReconnectFailed: vi.fn((failure: SocketReconnectFailure) => asked.push(failure) > 0),
  dismissSocketReconnectFailed: vi.fn(),
};

beforeEach(async () => {
  ({ sandbox } = await openSandboxDevice());
  watchSockets();
  // Only these functions are faked. `performance.now()`, for example, still follows real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  over = new AbortController();
  client = new SocketClient();
  asked = [];
});
afterEach(() => {
  over.abort();
  sandbox.stop();
  vi.useRealTimers();
  vi.clearAllMocks();
  vi.restoreAllMocks();
  // Both values are shared by all tests in this file, and several tests change them.
  isOnline.value = true;
  isForeground.value = true;
});

const signIn = (account?: Account) => rememberSignIn(sandbox, account);
/** Starts the client. Returns when the connection is old enough that the client wouldn't wait before the next one. */
const start = async () => {
  client.initialize(screen, over.signal);
  // The first message in the log proves that the connection is open, before its age starts to
  // count.
  await expect.poll(() => sandbox.messages.log.length).toBeGreaterThan(0);
  await advanceClock(6_000);
};
/** Returns the kinds (`czlx`) of all messages that the client has sent since the last call. */
const sent = () => sandbox.messages.log.splice(0).map((message) => message.czlx);

/** Returns whether the server sends the messages for this account to the client. */
async function receivesMessagesOf({ uid }: Account): Promise<boolean> {
  // Earlier notifications must not count as the answer to the message pushed below.
  screen.showNotification.mockClear();
  sandbox.messages.push('send_one2', {}, uid);
  await advanceClock(250);
  return screen.showNotification.mock.calls.length > 0;
}

const savedToken = async () => (await knownAccounts.getCurrentAccount())?.socket_msg_token;

test('no call gets the reply to another call, even if the server closes each connection after some seconds', async () => {
  await signIn();
  await start();
  sandbox.messages.closeEvery(6_000);
  const replies: Promise<readonly [number, JsonObject]>[] = [];
  // Every fourth call moves the clock by 500 ms, so 480 calls spread over 120 × 500 ms = 60
  // seconds. Groups of four calls are under way together while connections of 6 seconds end around
  // them.
  for (let marker = 0; marker < 480; marker++) {
    const reply = client.send('get_user', { marker });
    replies.push(reply.then((answer) => [marker, answer] as const));
    if (marker % 4 === 0) await advanceClock(500);
  }
  await advanceClock(10_000);

  // A call whose connection was lost resolves to an empty object without a `code`. More than half
  // of the calls must have a real answer, or the comparison below would prove little.
  const answered = (await Promise.all(replies)).filter(([, answer]) => 'code' in answer);
  expect(answered.length).toBeGreaterThan(240);
  // The server's log links each `which` to the marker that was sent with it. A reply that reached
  // the wrong call would carry the `which` of a different marker.
  const markers = new Map(sandbox.messages.log.map((message) => [message.which, message.marker]));
  expect(answered.filter(([marker, answer]) => markers.get(answer.which) !== marker)).toEqual([]);

  sandbox.messages.closeEvery();
  await advanceClock(6_000);
  expect(await client.send('get_wdxxzs')).toMatchObject({ code: 1, data: 8 });
  expect(asked).toEqual([]);
});

test('on a new connection, the client signs in the current account or, without an account, only the device', async () => {
  expect(await client.send('get_user')).toEqual({});
  await start();
  expect(sent()).toEqual(['sblogin']);

  const counts: number[] = [];
  SocketEvent.messageUnreadCount.subscribe((count) => counts.push(count), over.signal);
  await signIn();
  // The open connection was signed in for the device only. Closing it makes the client choose
  // again, now with an account.
  sandbox.messages.closeAll();
  await advanceClock(1_000, 250);
  expect(sent()).toEqual(['zhlogin', 'get_wdxxzs']);
  await advanceClock(60_000);
  expect(sent()).toEqual(['ping']);
  // The heartbeat must not request the number of unread messages again, so there is still a single
  // count.
  expect(counts).toEqual([8]);
});

test('if the message server has missed a sign-in or a sign-out, the next heartbeat opens a new connection', async () => {
  const { trader } = sandbox.world;
  await start();
  await signIn();
  // Together with the 6 seconds of `start`, this passes the minute after which a heartbeat is due.
  await advanceClock(59_000);
  expect(await receivesMessagesOf(trader)).toBe(true);
  await preferences.setBool('is_login', false);
  sandbox.world.messageTokens.expire();
  sent();
  await advanceClock(60_000);
  // There is no `ping` in the list: when the heartbeat is due and the account has changed, a new
  // connection takes its place.
  expect(sent()).toEqual(['sblogin']);
  expect(await receivesMessagesOf(trader)).toBe(false);
});

test.each([
  [
    'if the server sends a new token, the client signs in with this token',
    true,
    ['ping', 'zhlogin', 'get_wdxxzs'],
  ],
  [
    'if the server sends no new token, the client requests one and then signs in',
    false,
    ['ping', 'zhlogin', 'tuilogin', 'login', 'zhlogin', 'get_wdxxzs'],
  ],
])(
  'after its token has expired, the client gets a new one without closing the connection: %s',
  async (_, successors, operations) => {
    await signIn();
    await start();
    const before = await savedToken();
    sent();
    vi.spyOn(console, 'error').mockReturnValue();
    sandbox.world.messageTokens.expire(successors);
    // The heartbeat falls due about 54 seconds into this period, which leaves some 5 seconds for
    // the messages that replace the token.
    await advanceClock(59_500);
    expect(sent()).toEqual(operations);
    // The stored token must be one that the server assigns to this account, and not merely a
    // different text.
    expect(sandbox.world.messageTokens.holder(await savedToken())).toBe(sandbox.world.trader);
    expect(await savedToken()).not.toBe(before);
  },
);

test('if the server refuses a request because the token has expired, the client signs in again at once', async () => {
  await signIn();
  await start();
  vi.spyOn(console, 'error').mockReturnValue();
  const { messageTokens } = sandbox.world;
  messageTokens.expire(false);
  expect(await client.send('get_user')).toMatchObject({ code: -2 });
  const renewal = messageTokens.renewal.bind(messageTokens);
  // This runs on the server's side in the middle of the client's attempt to sign in, which is the
  // moment when a second refusal could disturb it. The original `renewal` still gives the answer,
  // so the attempt can go on.
  vi.spyOn(messageTokens, 'renewal').mockImplementationOnce((token) => {
    void client.send('get_user'); // is also refused, but must not end the running attempt to sign in
    return renewal(token);
  });
  sent();
  await advanceClock(500, 250);
  // `tuilogin` and `login` appear once: the second refusal didn't start another attempt of its
  // own.
  expect(sent()).toEqual(['zhlogin', 'get_user', 'tuilogin', 'login', 'zhlogin', 'get_wdxxzs']);
  expect(await client.send('get_user')).toMatchObject({ code: 1 });
});

test('if the connection is lost while the client replaces an expired token, it reconnects, and the user sees no error', async () => {
  await signIn();
  await start();
  sandbox.world.messageTokens.expire();
  const send = host.sendToSocket.bind(host);
  let messages = 0;
  // The first message is the `ping`; the second is the sign-in with the new token, and it never
  // reaches the server. The `zhlogin` in the log below therefore comes from the next connection.
  host.sendToSocket = (message) => (++messages === 2 ? Promise.reject(new HostError('cut')) : send(message));
  sent();
  await advanceClock(59_500);
  expect(sent()).toEqual(['ping', 'zhlogin', 'get_wdxxzs']);
  expect(asked).toEqual([]);
});

test('if the server does not reply to the heartbeat, the client opens a new connection', async () => {
  await signIn();
  await start();
  // The unanswered `ping` stays pending, so `advanceClock` waits its full 100 ticks in each step
  // until the socket closes.
  sandbox.messages.dropHeartbeats = true;
  const connected = vi.fn<() => void>();
  SocketEvent.connected.subscribe(connected, over.signal);
  sent();
  await advanceClock(59_000);
  expect(sent()).toEqual(['ping']);
  expect(connected).not.toHaveBeenCalled();
  // The `ping` was about 5 seconds old at the check above, which is too early to give up. After
  // 10.5 more seconds, the client must have replaced the connection.
  await advanceClock(10_500);
  expect(sent()).toEqual(['zhlogin', 'get_wdxxzs']);
  expect(connected).toHaveBeenCalledOnce();
});

test.each([
  ['closes each new connection soon', 'closeAll'],
  ['rejects the message token soon after each new connection', 'rejectTokens'],
] as const)('if the server %s, the client waits longer each time before it reconnects', async (_, fail) => {
  vi.spyOn(console, 'error').mockReturnValue();
  await signIn();
  await start();
  const connections: number[] = [];
  let isInTrouble = true;
  SocketEvent.connected.subscribe(() => {
    connections.push(Date.now());
    // Each new connection is spoiled as soon as it is reported, so none of them lasts long enough
    // to end the growing pauses.
    if (isInTrouble) sandbox.messages[fail]();
  }, over.signal);
  sandbox.messages.closeAll();
  await advanceClock(200_000);
  // The pauses add up to 183 seconds, and one more minute would end after 243. Within 200 seconds
  // there are thus eight pauses between nine connections. The first connection follows `closeAll`
  // without a pause, because the one before it was old enough.
  const seconds = [1, 2, 4, 8, 16, 32, 60, 60];
  expect(connections).toHaveLength(seconds.length + 1);
  for (const [i, pause] of seconds.entries()) {
    const waited = (connections[i + 1]! - connections[i]!) / 1_000;
    expect(waited).toBeGreaterThanOrEqual(pause);
    expect(waited, 'on a busy machine, the clock can advance while the client connects').toBeLessThan(
      pause + 3,
    );
  }

  isInTrouble = false;
  // The value is already true, so it must first become false for the return to the app to be a
  // change. The client is in a pause of a minute at this point and must end it early.
  isForeground.value = false;
  isForeground.value = true;
  await expect.poll(() => connections.length, { message: 'the user returns to the app' }).toBe(10);
  await advanceClock(10_000);
  sandbox.messages.closeAll();
  await expect.poll(() => connections.length, { message: 'the last connection was long enough' }).toBe(11);
  // This is longer than the longest pause, so a timer left over from the bad period would open a
  // twelfth connection here.
  await advanceClock(70_000);
  expect(connections).toHaveLength(11);
  expect(asked).toEqual([]);
});

test('connections that end with the network do not make the client wait longer after the next one', async () => {
  await signIn();
  await start();
  for (let loss = 0; loss < 5; loss++) {
    sandbox.messages.closeAll(); // the connection can end a moment before the device reports the loss
    await advanceClock(250);
    isOnline.value = false;
    await advanceClock(2_000);
    isOnline.value = true;
    await advanceClock(2_000, 500);
  }
  // If the five losses had counted as short connections, the pause would have doubled from 1 to 16
  // seconds, and the client couldn't sign in within the next 3.
  sent();
  sandbox.messages.closeAll();
  await advanceClock(3_000, 500);
  expect(sent()).toEqual(['zhlogin', 'get_wdxxzs']);
});

test('a thousand messages at once cause only one more request for the number of unread messages', async () => {
  await signIn();
  await start();
  const counts: number[] = [];
  SocketEvent.messageUnreadCount.subscribe((count) => counts.push(count), over.signal);
  sent();
  for (let i = 0; i < 1_000; i++) sandbox.messages.push('send_one2', { bt: 'notice' });
  // The first message starts one request. The others arrive while it is running and share a second
  // one, so the last count is still read after the last message.
  await expect.poll(() => counts).toEqual([8, 8]);
  expect(sent()).toEqual(['get_wdxxzs', 'get_wdxxzs']);
  // After the rush, a single message must cause a request again.
  sandbox.messages.push('send_one2', { bt: 'notice' });
  await expect.poll(() => counts).toEqual([8, 8, 8]);
  expect(sent()).toEqual(['get_wdxxzs']);
});

/** Makes all attempts to connect fail, until the returned function is called. */
function blockConnections(): () => void {
  const open = host.openSocket.bind(host);
  // `host` is changed before the connections are closed, because the client may try to reconnect
  // at once. Attempts that fail here bypass the counter, so `advanceClock` doesn't wait for them.
  host.openSocket = () => Promise.reject(new HostError('unreachable'));
  sandbox.messages.closeAll();
  return () => {
    host.openSocket = open;
  };
}

test('after two failed attempts, the client asks the user, and asks again each time that a retry fails', async () => {
  await signIn();
  await start();
  const unblock = blockConnections();
  await advanceClock(4_500);
  expect(asked).toEqual([]);
  await advanceClock(2_000);
  // The clock moves only 250 ms after each `retry()`, so the next question must come from that
  // attempt and not from a timer. The fourth question in a row is the first with `escalate`.
  for (let attempt = 1; attempt <= 4; attempt++) {
    expect(asked).toHaveLength(attempt);
    expect(asked.at(-1)).toMatchObject({ attempt, escalate: attempt === 4 });
    asked.at(-1)!.retry();
    await advanceClock(250);
  }
  unblock();
  sent();
  asked.at(-1)!.retry();
  await advanceClock(250);
  // Returning to the app ends a pause early, but it must not replace a connection that works. A
  // second `zhlogin` below would show that it did.
  isForeground.value = false;
  isForeground.value = true;
  await advanceClock(10_000);
  expect(sent(), 'the working connection is kept').toEqual(['zhlogin', 'get_wdxxzs']);
});

test.each([
  ['if the user does not answer the question', true, 1],
  ['if the app is in the background, without a question', false, 0],
])(
  'the client tries to connect every minute, and then closes the question: %s',
  async (_, isVisible, questions) => {
    await signIn();
    await start();
    isForeground.value = isVisible;
    const unblock = blockConnections();
    // Several attempts fail in these three minutes, but an unanswered question must not be
    // repeated for each of them.
    await advanceClock(180_000);
    expect(asked).toHaveLength(questions);
    unblock();
    // Only a dismissal after the connection is possible again counts.
    screen.dismissSocketReconnectFailed.mockClear();
    // One second more than the minute between attempts, so at least one attempt falls into this
    // period.
    await advanceClock(61_000);
    sandbox.messages.push('send_one2', { bt: 'outbid' });
    await expect.poll(() => screen.showNotification.mock.calls).toHaveLength(1);
    expect(screen.dismissSocketReconnectFailed).toHaveBeenCalled();
    expect(asked).toHaveLength(questions);
  },
);

test('an error in the dialog or in the storage does not stop the client from connecting later', async () => {
  await signIn();
  await start();
  vi.spyOn(console, 'error').mockReturnValue();
  // Only the first question throws. The client must still schedule its next attempt.
  screen.showSocketReconnectFailed.mockImplementationOnce(() => {
    throw new Error('dialog');
  });
  const unblock = blockConnections();
  await advanceClock(10_000);
  unblock();
  // The network works again, but now the client can't read the account with which it would sign
  // in. The following minute has to fail for this second reason.
  const account = vi.spyOn(knownAccounts, 'getCurrentAccount').mockRejectedValue(new Error('damaged'));
  await advanceClock(61_000);
  account.mockRestore();
  sent();
  await advanceClock(61_000);
  // The list is cut because a heartbeat may already have followed, depending on when the client
  // connected.
  expect(sent().slice(0, 2)).toEqual(['zhlogin', 'get_wdxxzs']);
});

test('after failures in the background, the client tries again when the user returns, before it asks', async () => {
  await signIn();
  await start();
  const open = host.openSocket.bind(host);
  host.openSocket = () => Promise.reject(new HostError('unreachable'));
  isForeground.value = false;
  sandbox.messages.closeAll();
  await advanceClock(30_000);
  // Connecting is possible again before the user returns, so the attempt on return succeeds and no
  // question is needed.
  host.openSocket = open;
  sent();
  isForeground.value = true;
  // Each poll empties the log, so `toContain` looks for one message instead of comparing a list
  // that could be split between two polls.
  await expect.poll(sent).toContain('zhlogin');
  expect(asked).toEqual([]);
});

test("without a network, the client doesn't try to connect", async () => {
  await signIn();
  await start();
  sent();
  const request = client.send('get_user');
  // The network goes away before the reply to `get_user` is read. The call must end with an empty
  // object and not stay open.
  isOnline.value = false;
  expect(await request).toEqual({});
  await advanceClock(60_000);
  // The minute without a network adds neither a sign-in nor a heartbeat to the log.
  expect(sent()).toEqual(['get_user']);
  isOnline.value = true;
  await advanceClock(250);
  expect(sent()).toEqual(['zhlogin', 'get_wdxxzs']);
  expect(asked).toEqual([]);
});

test('if another account signs in before the reply to a heartbeat comes, the new token in this reply is not stored for that account', async () => {
  const [first, second] = [...sandbox.world.accounts.values()] as [Account, Account];
  const secondId = await signIn(second);
  // The account that signs in last is the current one, so the client starts with `first` while
  // `second` is already known on the device.
  const firstId = await signIn(first);
  await start();
  const { messageTokens } = sandbox.world;
  messageTokens.expire(true);
  const renewal = messageTokens.renewal.bind(messageTokens);
  // The account changes while the server is preparing its reply to the heartbeat. The reply
  // therefore belongs to `first` but arrives when `second` is the current account.
  vi.spyOn(messageTokens, 'renewal').mockImplementationOnce((token) => {
    void currentAccount.update(secondId);
    return renewal(token);
  });
  await advanceClock(59_000);
  const holderOf = async (id: string) =>
    messageTokens.holder((await knownAccounts.findAccount(id))?.socket_msg_token);
  // The new token must be stored for `first`, whose token was renewed. The server must find no
  // holder for whatever is stored for `second`.
  expect([await holderOf(firstId), await holderOf(secondId)]).toEqual([first, undefined]);

  await client.socketLogin();
  await advanceClock(250);
  expect([await receivesMessagesOf(first), await receivesMessagesOf(second)]).toEqual([false, true]);
});

test('while the storage is still reading the new account, no message contains the token of the previous one', async () => {
  const [first, second] = [...sandbox.world.accounts.values()] as [Account, Account];
  await signIn(first);
  await start();
  await signIn(second);
  const account = await knownAccounts.getCurrentAccount();
  // The account was read beforehand, and only the client's next read is delayed. The delay runs on
  // the fake clock, so it lasts until the test advances the 5 seconds.
  vi.spyOn(knownAccounts, 'getCurrentAccount').mockImplementationOnce(() => sleep(5_000).then(() => account));
  await client.socketLogin();
  await advanceClock(250);
  await client.send('get_user');
  // The client already knows that the account has changed but not yet the new token. It must send
  // none at all, since the old one would speak for `first`.
  expect(sandbox.messages.log.at(-1)).toMatchObject({ czlx: 'get_user', xxtoken: null });
  await advanceClock(5_000);
  expect([await receivesMessagesOf(first), await receivesMessagesOf(second)]).toEqual([false, true]);
});

test('if the user signs out while the client requests a new token, the client does not sign in again', async () => {
  await signIn();
  await start();
  vi.spyOn(console, 'error').mockReturnValue();
  sandbox.world.messageTokens.expire(false);
  sent();
  const login = openOperations.login!;
  // The user signs out while the server is handling `login`. The reply then brings a valid token
  // for an account that is no longer signed in.
  vi.spyOn(openOperations, 'login').mockImplementationOnce((...request) => {
    void client.send('tuilogin');
    void preferences.setBool('is_login', false);
    return login(...request);
  });
  await advanceClock(59_500);
  // The second `tuilogin` is the user's own. After it comes `sblogin` and no `zhlogin`, so the
  // fresh token wasn't used.
  expect(sent()).toEqual(['ping', 'zhlogin', 'tuilogin', 'login', 'tuilogin', 'sblogin']);
  expect(await receivesMessagesOf(sandbox.world.trader)).toBe(false);
});

test('each kind of server message is published on its topic, or shown as a notification', async () => {
  await signIn();
  await start();
  const news: unknown[] = [];
  SocketEvent.singleChatMessage.subscribe(() => news.push('single'), over.signal);
  SocketEvent.groupChatMessage.subscribe(() => news.push('group'), over.signal);
  SocketEvent.bidHallMessage.subscribe(({ data }) => news.push(data), over.signal);
  // Four kinds with three values of `hhlx` make twelve messages, but only four of them may be
  // published. The other eight must be dropped without a notification.
  for (const kind of ['send_one3', 'send_one3_mdr', 'send_many3', 'send_many3_mdr'])
    for (const hhlx of [2, 3, '4']) sandbox.messages.push(kind, { hhlx });
  sandbox.messages.push('send_all', { mc: 'hall' });
  sandbox.messages.push('send_many2', { bt: 'notice' });
  await advanceClock(250);
  expect(news).toEqual(['single', 'single', 'group', 'group', { mc: 'hall' }]);
  expect(screen.showNotification).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ data: { bt: 'notice' } }),
  );
});

test('a damaged message does not close the connection, and a call whose reply is damaged still ends', async () => {
  await signIn();
  const key = new ServerKey(readFileSync('sandbox/server_key.pem', 'utf8'));
  // Encrypts a text as the server would, so that damaged contents get past the decryption and
  // reach the code that reads the message.
  const seal = (text: string) => key.seal(aesEncrypt(text, settings.SOCKET_AES_KEY));
  // The fixed seed makes each run use the same damages, so a failure can be repeated.
  const random = new SeededRandom(1);
  // Valid JSON that is unusual as a message: wrong types, half of a surrogate pair, and a number
  // that is parsed as `Infinity`.
  const values = ['null', '[]', '{}', '7', '"x"', '-2', '{"hhlx":[3]}', '[{"a":{}}]', '"\\ud800"', '1e999'];
  const anyMessage = () =>
    `{${['code', 'msg', 'czlx', 'which', 'data', 'xxtoken'].map((name) => `"${name}":${random.pick(values)}`).join()}}`;
  const good = seal('{"code":1,"czlx":"ping","data":"' + 'x'.repeat(200) + '"}');
  // The first two kinds damage the sealed text. The others seal something wrong: a value that may
  // not be an object, a message that is cut off, or one with unsuitable fields.
  const damages: (() => string)[] = [
    () => good.slice(0, random.whole(0, good.length)),
    () => good.replace(good[random.whole(0, good.length - 1)]!, random.pick(['', '!', 'A', '=', '\0'])),
    () => seal(random.pick(values)),
    () => seal(anyMessage().slice(0, random.whole(1, 90))),
    () => seal(anyMessage()),
  ];

  // From here on, no server is involved. `host` must be replaced before `initialize`, so that
  // `emit` receives the client's listener. The messages use socket 1, the number that `openSocket`
  // returns.
  let emit: (event: HostEvent) => void = () => undefined;
  host.openSocket = async () => 1;
  host.closeSocket = async () => undefined;
  host.sendToSocket = async () => undefined;
  host.listen = (take) => {
    emit = take;
  };
  client.initialize(screen, over.signal);
  await advanceClock(250);
  const calls = Array.from({ length: 50 }, () => client.send('get_user'));
  for (let i = 0; i < 5_000; i++) emit({ type: 'socket-text', socket: 1, text: random.pick(damages)() });
  await advanceClock(10_000);
  // None of the calls may stay open or pass on a damaged reply.
  expect(await Promise.all(calls)).toEqual(calls.map(() => ({})));
});

test('the log contains no tokens', async () => {
  vi.stubEnv('MODE', 'development');
  const lines: unknown[] = [];
  for (const level of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation((...line) => void lines.push(...line));
  // Collects the lines of this topic together with the output of the console, so that both are
  // searched.
  socketLogged.subscribe((line) => lines.push(line), over.signal);
  await signIn();
  await start();
  const old = await savedToken();
  sandbox.world.messageTokens.expire();
  await advanceClock(60_000);
  const renewed = await savedToken();
  await client.socketLogin();
  await advanceClock(250);
  const { trader, messageTokens } = sandbox.world;
  const issued = messageTokens.issue(trader);
  // Here the server sends the token on its own, so incoming messages are covered as well as
  // outgoing ones.
  sandbox.messages.push('login', issued);
  await advanceClock(250);

  const log = lines.join('\n');
  // Proves that messages were logged at all. With an empty log, the check for tokens would pass
  // without meaning anything.
  expect(log).toContain('"czlx": "login"');
  const secrets = [old, renewed, await savedToken(), issued, sandbox.world.appToken(trader)];
  expect(secrets.filter((secret) => log.includes(secret!))).toEqual([]);
  vi.unstubAllEnvs();
});

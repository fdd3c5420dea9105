import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HallMessage } from '#/api/auctions/hall';
import { HallFeed } from './hall_feed';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

const notice = (uid: string, nr: string, jph = '') => HallMessage.parse({ uid, mc: uid, jph, nr: { nr } });
const feed = () => new HallFeed(({ uid }) => uid === 'me', new AbortController().signal);
const said = ({ shown }: HallFeed) => shown.map(({ notice: { uid, nr } }) => uid + nr?.nr).join();

test("the messages of other users appear one by one, but the user's own messages appear at once", () => {
  const hall = feed();
  hall.hear(notice('b', '3')); // this message arrives before the history, which also contains it
  hall.hear(notice('b', '4'));
  hall.begin([notice('a', '1'), notice('me', '2'), notice('b', '3')]);
  expect(said(hall)).toBe('me2');
  vi.advanceTimersByTime(1000);
  expect(said(hall)).toBe('me2,a1,b3');
  vi.advanceTimersByTime(5000);
  expect(said(hall)).toBe('me2,a1,b3,b4');
  const [me, a, b3, b4] = hall.shown.map(({ color }) => color);
  expect([me === a, a === b3, b3 === b4]).toEqual([false, false, true]);
});

test('if a message arrives before the history, and the history also contains this message, the message is shown only once', () => {
  const hall = feed();
  hall.hear(notice('me', 'hi', '7'));
  hall.hear(notice('me', 'bye', '7'));
  hall.begin([notice('me', 'hello', '7'), notice('me', 'hi', '7')]);
  expect(said(hall)).toBe('mehello,mehi,mebye');
});

test.each([
  [
    "if the server accepts the user's message and then sends a copy of it back, the message appears only once",
    ['reply', 'echo'],
    'mehi',
  ],
  [
    "if the server sends a copy of the user's message back before it accepts the message, the message appears only once",
    ['echo', 'reply'],
    'mehi',
  ],
  [
    "if the server repeats the user's message more than 10 seconds after accepting it, a second message appears",
    ['reply', 'later', 'echo'],
    'mehi,mehi',
  ],
  [
    'if the user sends the same text twice and the server sends copies of both messages back, the text appears only twice',
    ['reply', 'reply', 'echo', 'echo'],
    'mehi,mehi',
  ],
])("the app recognises copies of the user's own chat messages: %s", async (_, events, shown) => {
  const hall = feed();
  hall.begin([]);
  const replies: (() => void)[] = [];
  const saying = events
    .filter((event) => event === 'reply')
    .map(() => hall.say(new Promise((answer) => replies.push(() => answer(notice('me', 'hi'))))));
  for (const event of events) {
    if (event === 'echo') hall.hear(notice('me', 'hi'));
    if (event === 'later') vi.advanceTimersByTime(11_000);
    if (event === 'reply') {
      replies.shift()!();
      await saying.shift();
    }
  }
  expect(said(hall)).toBe(shown);
});

import { signal } from '@preact/signals-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Cancelled, Failure, NoResponse, SessionEnded } from '#/base/failure';
import { Topic } from '#/base/topic';
import { signedInAgain, unknownOutcomeSeen } from '#/base/topics';
import { isForeground, isOnline } from '#/platform/device';
import { createFor } from './loadable';
import { Resource } from './resource';

test('a resource keeps its newest value, even if an older reply arrives later or a refresh fails', async () => {
  const replies: { reply: (value: string) => void; fail: (why: Error) => void; signal: AbortSignal }[] = [];
  const news = new Topic();
  const detail = new Resource({
    load: ({ signal }) => new Promise<string>((reply, fail) => replies.push({ reply, fail, signal })),
    reloadOn: [news],
  });
  const seen = () => expect.poll(() => [detail.value, detail.loading, detail.failed]);
  expect(replies).toHaveLength(0);
  const leave = detail.observe(() => true);
  news.publish();
  expect(replies.map(({ signal }) => signal.aborted)).toEqual([true, false]);
  replies[1]!.reply('new');
  replies[0]!.reply('old');
  await seen().toEqual(['new', undefined, undefined]);

  const again = detail.refresh();
  replies[2]!.fail(new Failure('offline'));
  await again;
  await seen().toEqual(['new', undefined, 'all']);

  news.publish();
  leave();
  expect([replies[3]!.signal.aborted, detail.isStale]).toEqual([true, true]);
});

test('a failed load is repeated when the user returns to the page or to the app', async () => {
  const seen = signal(true);
  const answers: (Failure | string)[] = [
    new Failure('offline'),
    'here',
    new Failure('offline'),
    'news',
    new Failure('offline'),
    'paid',
  ];
  const detail = new Resource({
    load: async () => {
      const answer = answers.shift()!;
      if (typeof answer !== 'string') throw answer;
      return answer;
    },
  });
  detail.observe(() => seen.value);
  await expect.poll(() => detail.failed).toBe('all');
  seen.value = false;
  seen.value = true;
  await expect.poll(() => detail.value).toBe('here');

  await detail.refresh();
  isForeground.value = false;
  isForeground.value = true;
  await expect.poll(() => detail.value).toBe('news');

  await detail.refresh();
  unknownOutcomeSeen.publish();
  await expect.poll(() => detail.value).toBe('paid');
});

test('if the network is lost while a value is loading, the load is repeated when the network is back', async () => {
  const answers = [new Promise<string>(() => undefined), Promise.resolve('here')];
  const detail = new Resource({ load: () => answers.shift()! });
  detail.observe(() => isOnline.value);
  isOnline.value = false;
  isOnline.value = true;
  await expect.poll(() => detail.value).toBe('here');
  isOnline.value = false;
  isOnline.value = true;
  expect([detail.loading, answers]).toEqual([undefined, []]);
});

test.each([
  ['is repeated if the session had ended', new SessionEnded(), 2],
  ['is not repeated if the user has closed a captcha', new Cancelled(), 1],
])('after an automatic sign-in, a cancelled load %s', async (_, reason, loads) => {
  const load = vi.fn<() => Promise<string>>().mockRejectedValueOnce(reason).mockResolvedValue('here');
  const detail = new Resource({ load });
  onTestFinished(detail.observe(() => true));
  await expect.poll(() => detail.failed).toBe('all');
  signedInAgain.publish();
  expect(load).toHaveBeenCalledTimes(loads);
});

test('`getOrLoad()` also waits for a newer load that has replaced the first load', async () => {
  const answers = [Promise.reject(new Cancelled()), Promise.resolve('here')];
  const detail = new Resource({ load: () => answers.shift()! });
  const tapped = detail.getOrLoad();
  void detail.refresh();
  expect(await tapped).toBe('here');
});

test("`getOrLoad()` loads the value again if the caller can't use the known value", async () => {
  const answers = [Promise.resolve([]), Promise.reject(new Failure('lost')), Promise.resolve(['new'])];
  const list = new Resource<readonly string[]>({ load: () => answers.shift()! });
  const tap = () => list.getOrLoad((known) => known.length > 0);
  expect(await tap()).toEqual([]);
  await expect(tap()).rejects.toThrow('lost');
  expect([await tap(), await tap()]).toEqual([['new'], ['new']]);
});

test('if one of two views closes while the value is loading, `getOrLoad()` waits for the new load of the other view', async () => {
  const replies: ((value: string) => void)[] = [];
  const detail = new Resource({
    load: ({ signal }) =>
      new Promise<string>((reply, fail) => {
        replies.push(reply);
        signal.addEventListener('abort', () => fail(new Cancelled()));
      }),
  });
  detail.observe(() => true);
  const close = detail.observe(() => true);
  const tapped = detail.getOrLoad();
  close();
  expect([replies.length, detail.loading]).toEqual([2, 'all']);
  replies[1]!('here');
  expect(await tapped).toBe('here');
});

test('if the user closes the page, `getOrLoad()` and `tryLoad()` throw `Cancelled`', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = new AbortController();
  const ends: (() => void)[] = [];
  const load = () => new Promise<string>((_, fail) => ends.push(() => fail(new Cancelled())));
  const make = () => new Resource({ load });
  const [detail, outdated] = createFor({ closeSignal: page.signal }, () => [make(), make()] as const);
  outdated.value = 'old';
  const taps = [detail.getOrLoad(), detail.tryLoad(), outdated.getOrLoad(() => false)].map((tap) =>
    expect(tap).rejects.toThrow(Cancelled),
  );
  void detail.refresh();
  await vi.advanceTimersByTimeAsync(20_000);
  page.abort();
  for (const end of ends) end();
  await Promise.all(taps);
});

test('`createFor()` ends only the resources that it creates before its first `await`, even if it is nested or throws', async () => {
  const make = () => new Resource({ load: () => new Promise<void>(() => undefined) });
  const page = new AbortController();
  const next = new AbortController();
  const late = createFor({ closeSignal: page.signal }, async () => {
    await Promise.resolve();
    return make();
  });
  const own = createFor({ closeSignal: page.signal }, () => {
    const fail = () => createFor({ closeSignal: next.signal }, () => expect.unreachable());
    expect(fail).toThrow();
    return { ofNext: createFor({ closeSignal: next.signal }, make), ofPage: make() };
  });
  const all = { ...own, late: await late, ofNobody: make() };
  const running = () => Object.entries(all).flatMap(([name, { loading }]) => (loading ? name : []));
  const refresh = () => Object.values(all).forEach((each) => void each.refresh());
  refresh();
  page.abort();
  expect(running()).toEqual(['ofNext', 'late', 'ofNobody']);
  next.abort();
  refresh();
  expect(running()).toEqual(['late', 'ofNobody']);
});

test('`refreshIfIdle()` waits for a running load, but replaces a load that is stuck', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const signals: AbortSignal[] = [];
  const detail = new Resource({
    load: ({ signal }) => new Promise<string>(() => signals.push(signal)),
  });
  detail.observe(() => true, true);
  void detail.refreshIfIdle();
  expect(signals).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(10_000);
  void detail.refreshIfIdle();
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, false]);
  // The second load gets twice as much time. If the time were the same, no load would ever end on a slow connection.
  await vi.advanceTimersByTimeAsync(10_000);
  void detail.refreshIfIdle();
  expect(signals).toHaveLength(2);
  // If a load is replaced before its time limit, the limit stays the same.
  for (let i = 0; i < 4; i++) void detail.refresh();
  await vi.advanceTimersByTimeAsync(20_000);
  void detail.refreshIfIdle();
  expect(signals).toHaveLength(7);
});

test('a resource without a reload button repeats a load after a connection error, but not after a refusal', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  class Refused extends Failure {}
  const quiet: unknown[] = [];
  const answers = [new Failure('offline'), new NoResponse('lost'), 'here', new Refused('no'), 'never'];
  const menu = new Resource({
    load: async (options) => {
      quiet.push(options.quiet);
      const answer = answers.shift()!;
      if (typeof answer !== 'string') throw answer;
      return answer;
    },
  });
  const leave = menu.observe(() => true);
  await vi.runAllTimersAsync();
  expect([menu.value, menu.failed, quiet]).toEqual(['here', undefined, [undefined, true, true]]);

  await menu.refresh();
  await vi.runAllTimersAsync();
  expect([menu.value, menu.failed]).toEqual(['here', 'all']);

  answers.unshift(new Failure('offline'));
  await menu.refresh();
  leave();
  await vi.runAllTimersAsync();
  expect(answers).toEqual(['never']);
});

test('the delay before an automatic retry does not depend on the number of views that show the data', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const times: number[] = [];
  const choices = new Resource({
    load: async () => {
      times.push(Date.now());
      throw new Failure('offline');
    },
  });
  const views = Array.from({ length: 3 }, () => choices.observe(() => true));
  await vi.advanceTimersByTimeAsync(22_000);
  for (const leave of views) leave();
  expect(times.map((time) => (time - times[0]!) / 1000)).toEqual([0, 3, 9, 21]);
});

test('without a network, a failed load is repeated at most once a minute', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const seen = signal(true);
  let tries = 0;
  const menu = new Resource({
    load: async () => {
      tries++;
      throw new Failure('offline');
    },
  });
  const leave = menu.observe(() => seen.value);
  for (let returns = 0; returns < 30; returns++) {
    seen.value = false;
    seen.value = true;
    await vi.advanceTimersByTimeAsync(0);
  }
  tries = 0;
  await vi.advanceTimersByTimeAsync(60_000);
  leave();
  expect(tries).toBe(1);
});

test('if the page already shows an error message, a failed automatic load shows no toast, but a failed reload by the user does', async () => {
  const quiet: unknown[] = [];
  const choices = new Resource({
    load: async (options) => {
      quiet.push(options.quiet);
      throw new Failure('offline');
    },
  });
  choices.observe(() => true, 'silent');
  await choices.refreshIfIdle(); // replaces the automatic load, which is still running
  expect(choices.failed).toBe('all');
  await choices.refreshIfIdle();
  expect(quiet).toEqual([true, undefined, undefined]);
});

import { AsyncLocalStorage } from 'node:async_hooks';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { renewDomains } from '#/api/renewal';
import { matchAnswers, type ServerAnswer } from '#/api/replies';
import { Failure } from '#/base/failure';
import { accountChanged, sessionStarted } from '#/base/topics';
import { type RequestUi, startClient } from '#/network/client';
import { isForeground } from '#/platform/device';
import { type Host, HostError, type HttpReply, type HttpRequest } from '#/platform/host';
import { action, BatchRun } from '#/state';
import { continueTap } from '#/state/tap';
import { currentAccount } from '#/storage';
import { reading } from '#/storage/order_journal';
import { readSettings, withSandboxServers } from '../host/settings';
import { openDevice } from './device';

// A trader renews the same few domains again and again, and everything goes wrong that can go wrong. The test knows what
// the trader has seen at each tap. So it also knows which renewals need a question.

const DOMAINS = ['a.com', 'b.com', 'c.com', 'd.com', 'e.com'];
const TERMS = { fzid: '', nian: '1', jk: '0' };
const REPLIES = ['done', 'done', 'done', 'lost', 'unsent', 'refused', 'price', 'captcha'] as const;

/** A renewal that the server has done, or may have done. */
interface Renewal {
  /** When the trader could see its success. */
  seenAt?: number;
  /** Whether its request has ended, with or without a reply. */
  hasEnded?: boolean;
}

interface Tap {
  readonly time: number;
  readonly account: string;
  /** Whether another action has run on the page at the same time. The app can then ask a needless question. */
  isShared: boolean;
  /** The renewals that the trader has agreed to repeat with this tap. */
  readonly agreed: Set<Renewal>;
  /** The renewals for which the server has asked for a new price. Accepting the price needs no other consent. */
  readonly priced: Set<Renewal>;
  /** The renewals whose success the trader can see when the action or its batch has ended. */
  readonly done: Renewal[];
}

let device: Awaited<ReturnType<typeof openDevice>>;
const tapped = new AsyncLocalStorage<Tap>();

class Trader {
  readonly faults: string[] = [];
  questions = 0;
  private time = 0;
  private account = '1';
  /** The last renewal of each domain in each account. */
  private readonly last = new Map<string, Renewal>();
  /** Successes that came while the app was in the background. */
  private unseen: Renewal[] = [];
  /** Successes that the trader has had no time to read. If the app is killed now, it must ask about them. */
  private unread: Renewal[] = [];
  /** The app's tasks for when the trader has read these successes. */
  private afterReading: (() => void)[] = [];
  /** Everything that waits for the network or for the trader. */
  private waiting: (() => void)[] = [];
  private pages: TraderPage[] = [];
  private readonly files = new Map<string, Uint8Array>();
  /** The keys of the domains in the running requests. */
  private running: (readonly string[])[] = [];

  constructor(private readonly random: () => number) {}

  pick<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.random() * items.length)]!;
  }

  /** Resolves at once, or in a later step. */
  async later(): Promise<void> {
    if (this.random() < 0.5) await new Promise<void>((go) => this.waiting.push(go));
  }

  show(renewals: readonly Renewal[]): void {
    this.unseen.push(...renewals);
    if (!isForeground.value) return;
    for (const each of this.unseen.splice(0)) {
      if (each.seenAt !== undefined) continue;
      each.seenAt = ++this.time;
      this.unread.push(each);
    }
  }

  private async read(): Promise<void> {
    for (const task of this.afterReading.splice(0)) task();
    this.unread = [];
    await settle();
  }

  // --- The app asks the trader ---

  private readonly screen: RequestUi = {
    ...device.screen,
    showConfirm: async (text) => {
      const tap = tapped.getStore()!;
      this.questions++;
      const named = DOMAINS.filter((name) => text.includes(name));
      const lastOrders = named.map((name) => this.last.get(`${tap.account} ${name}`));
      for (const [i, last] of lastOrders.entries())
        if (!tap.isShared && (!last || isKnown(last, tap)))
          this.faults.push(`a needless question about ${named[i]}`);
      await this.later();
      const answer = this.pick([true, true, false, undefined]);
      if (answer) for (const last of lastOrders) tap.agreed.add(last!);
      return answer;
    },
    showCaptcha: async () => {
      await this.later();
      return this.pick([{ code: '1', sessionId: '1' }, undefined]);
    },
  };

  // --- The server ---

  private async http({ body }: HttpRequest): Promise<HttpReply> {
    const tap = tapped.getStore()!;
    const form = new TextDecoder().decode(body);
    const names = DOMAINS.filter((name) => form.includes(name));
    const reply = this.pick(REPLIES);
    if (tap.account !== this.account) this.faults.push('an order was sent for another account');
    for (const name of names) {
      const last = this.last.get(`${tap.account} ${name}`);
      if (last && tap.priced.delete(last)) tap.agreed.add(last);
    }
    const renewed = ['done', 'lost', 'unsent'].includes(reply)
      ? names.map((name) => this.renew(name, tap))
      : [];
    const keys = names.map((name) => `${this.account} ${name}`);
    this.running.push(keys);
    await this.later();
    this.running = this.running.filter((other) => other !== keys);
    for (const each of renewed) each.hasEnded = true;
    if (reply === 'lost' || reply === 'unsent') throw new HostError('cut', 'no reply');
    tap.done.push(...renewed);
    if (reply === 'price')
      for (const name of names) {
        const last = this.last.get(`${tap.account} ${name}`);
        if (last && tap.agreed.has(last)) tap.priced.add(last);
      }
    const rows = names.map((ym) => ({
      ym,
      code: reply === 'done' ? 1 : -1,
      ty: reply === 'price' ? '1' : '',
    }));
    const json = reply === 'captcha' ? { code: -113 } : { code: 1, [reply === 'done' ? 'ok' : 'err']: rows };
    return { status: 200, reason: '', headers: [], body: new TextEncoder().encode(JSON.stringify(json)) };
  }

  private renew(name: string, tap: Tap): Renewal {
    const key = `${this.account} ${name}`;
    const last = this.last.get(key);
    if (last && !isKnown(last, tap)) this.faults.push(`${name} is paid twice without a question`);
    const renewal = {};
    this.last.set(key, renewal);
    return renewal;
  }

  // --- The trader uses the app ---

  /** Starts the app. If it is already running, it is killed: its requests get no reply. */
  async start(): Promise<void> {
    for (const key of this.running.flat()) this.last.set(key, {});
    for (const each of this.last.values()) each.hasEnded = true;
    for (const each of this.unread) each.seenAt = undefined;
    [this.waiting, this.pages, this.unseen, this.unread, this.running] = [[], [], [], [], []];
    // Some tasks of the killed app still wait for the foreground. They must not write any more.
    device.host.writeFile = async () => undefined;
    isForeground.value = true;
    await settle();
    this.afterReading = [];
    reading.wait = (task) => void this.afterReading.push(task);
    const own: Partial<Host> = {
      http: (request) => this.http(request),
      readFile: async ({ path }) => this.files.get(path) ?? null,
      writeFile: async ({ path, bytes }) => void this.files.set(path, bytes),
    };
    Object.assign(device.host, own);
    await currentAccount.update(this.account);
    startClient(this.screen);
  }

  private async changeAccount(): Promise<void> {
    for (const page of this.pages.splice(0)) page.end.abort();
    this.account = this.pick(['1', '2']);
    const stored = currentAccount.update(this.account);
    sessionStarted.publish();
    accountChanged.publish();
    await stored;
  }

  private async tap(): Promise<void> {
    const page = this.pages.length > 0 && this.random() < 0.7 ? this.pick(this.pages) : new TraderPage(this);
    if (!this.pages.includes(page)) this.pages.push(page);
    const names = DOMAINS.filter(() => this.random() < 0.4);
    const what = this.pick(['renew', 'renewAll', 'retry'] as const);
    const tap: Tap = {
      time: ++this.time,
      account: this.account,
      isShared: page.running.size > 0,
      agreed: new Set(),
      priced: new Set(),
      done: [],
    };
    for (const other of page.running) other.isShared = true;
    page.running.add(tap);
    // Some traders tap three times.
    const taps = Array.from({ length: this.pick([1, 3]) }, () => tapped.run(tap, () => page[what](names)));
    await Promise.all(taps).catch((error: unknown) => {
      if (!(error instanceof Failure)) this.faults.push(String(error));
    });
    page.running.delete(tap);
  }

  /** Opens a page that shows for each domain whether the last renewal has succeeded. */
  private async look(): Promise<void> {
    const { account, pages } = this;
    const askedAt = performance.now();
    const last = DOMAINS.flatMap((name) => this.last.get(`${account} ${name}`) ?? []);
    const shown = last.filter(({ hasEnded }) => hasEnded);
    await this.later();
    if (account !== this.account || pages !== this.pages) return;
    void renewDomains.resolveUnconfirmed(DOMAINS, askedAt);
    this.show(shown);
  }

  async step(): Promise<void> {
    if (isForeground.value && this.random() < 0.2) await this.read();
    if (this.random() < 0.05) void this.look();
    const chance = this.random();
    if (chance < 0.4) void this.tap();
    else if (chance < 0.9) this.waiting.splice(Math.floor(this.random() * this.waiting.length), 1)[0]?.();
    else if (chance < 0.94) {
      isForeground.value = !isForeground.value;
      this.show([]);
    } else if (chance < 0.96) this.pages.shift()?.end.abort();
    else if (chance < 0.98) await this.changeAccount();
    else await this.start();
    await settle();
  }
}

const settle = async () => {
  for (let turn = 0; turn < 20; turn++) await new Promise((over) => setImmediate(over));
};

const isKnown = (last: Renewal, { time, agreed, priced }: Tap): boolean =>
  agreed.has(last) || priced.has(last) || (last.seenAt !== undefined && last.seenAt < time);

class TraderPage {
  readonly end = new AbortController();
  readonly closeSignal = this.end.signal;
  readonly running = new Set<Tap>();
  private batch: { readonly run: BatchRun<string, ServerAnswer>; readonly tap: Tap } | undefined;

  constructor(private readonly trader: Trader) {}

  /** Sends one request. If the price has changed, the trader accepts it. */
  @action async renew(names: readonly string[]): Promise<void> {
    const { done } = tapped.getStore()!;
    await this.trader.later();
    const renew = () =>
      renewDomains
        .with({ signal: this.closeSignal })(names, TERMS)
        .finally(() => this.trader.show(done.splice(0)));
    const { err } = await renew();
    await this.trader.later();
    if (err.some(({ ty }) => ty === '1')) await renew();
  }

  /** Opens a result page, which sends the batch. */
  @action async renewAll(names: readonly string[]): Promise<void> {
    await this.trader.later();
    const signal = AbortSignal.any([this.closeSignal]);
    continueTap(signal, this.closeSignal);
    const run = new BatchRun<string, ServerAnswer>({
      items: names,
      batchSize: 2,
      concurrency: this.trader.pick([1, 2]),
      stopAtFailure: this.trader.pick([undefined, 'request', 'connection']),
      send: async (group, options) => matchAnswers(group, await renewDomains.with(options)(group, TERMS)),
      idempotentCall: renewDomains,
      signal,
    });
    this.batch = { run, tap: tapped.getStore()! };
    await this.send(run.send());
  }

  /** Taps buttons on the result page. It still shows the results from before these taps. */
  async retry(names: readonly string[]): Promise<void> {
    if (!this.batch) return;
    const { run, tap } = this.batch;
    const items = run.outcomes.filter(({ item }) => names.includes(item));
    const send = () => (this.trader.pick([true, false]) ? run.send() : run.retry(...items));
    await tapped.run({ ...tap, agreed: new Set() }, () => this.send(send()));
  }

  private async send(sending: Promise<void>): Promise<void> {
    const { run, tap } = this.batch!;
    await sending;
    // If a result is unknown, the trader may send the whole list again. Then a question about all items is needed.
    if (!run.isRunning && run.unknown.length === 0) this.trader.show(tap.done.splice(0));
  }
}

beforeAll(async () => {
  device = await openDevice(withSandboxServers(readSettings('korvan'), 'http://localhost/'));
  // Loads all code that an order needs. After that, each step ends within a few turns of the event loop.
  device.host.http = () => Promise.reject(new HostError('unreachable'));
  await expect(renewDomains(['first.com'], TERMS)).rejects.toThrow(Failure);
});
afterAll(() => {
  isForeground.value = true;
});

/** Returns a function like `Math.random`, whose numbers depend only on the seed. */
const randomOf = (seed: number) => () => {
  seed = (seed + 0x6d2b79f5) | 0;
  let mixed = Math.imul(seed ^ (seed >>> 15), 1 | seed);
  mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
  return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
};

test('in 300 random sessions, no trader pays twice without a question, and none gets a needless question', async () => {
  const faults: string[] = [];
  let questions = 0;
  for (let seed = 1; seed <= 300; seed++) {
    const trader = new Trader(randomOf(seed));
    await trader.start();
    for (let step = 0; step < 60; step++) await trader.step();
    faults.push(...trader.faults.map((fault) => `${fault} (seed ${seed})`));
    questions += trader.questions;
  }
  expect(faults).toEqual([]);
  expect(questions, 'the sessions contain enough questions').toBeGreaterThan(1000);
});

import { targetsOfItem } from '#/base/domain_names';
import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { sleep } from '#/base/sleep';
import { sessionStarted } from '#/base/topics';
import type { ConfirmedItems } from '#/state/idempotent_call';
import { type LastOrder, SeenResults } from '#/state/seen_results';
import { OrderJournal, type OrderResult } from '#/storage/order_journal';
import { domainsIn, keysOf, nameOf, resultsOf, targetsOf, termsOf } from './order_targets';
import type { ProtectionUi } from './protection';
import { type ApiRequest, notDoneText, type Order, type Reply, requireOpenPage, type Send } from './request';

/** An order that waits for its reply. Its page may be closed already. */
interface RunningOrder {
  readonly keys: readonly string[];
  readonly terms: string;
  readonly pages: WaitingPages;
  readonly reply: Promise<Reply>;
}

/**
 * The pages that wait for the reply to the same order. `closeSignal` is aborted when all of them are closed. As long as
 * one of them is open, the app can show questions of the server, such as a captcha.
 */
class WaitingPages {
  private readonly open = new Set<AbortSignal | undefined>();
  private readonly end = new AbortController();
  readonly closeSignal = this.end.signal;
  private readonly reply = new AbortController();

  add(page: AbortSignal | undefined): void {
    this.open.add(page);
    const leave = () => {
      this.open.delete(page);
      if (this.open.size === 0) this.end.abort();
    };
    if (page?.aborted) leave();
    else page?.addEventListener('abort', leave, { signal: this.reply.signal });
  }

  /**
   * Removes the listeners when the order has ended. Otherwise, a page would keep one listener for each item of a batch.
   */
  stop(): void {
    this.reply.abort();
  }
}

/** The items whose last order may be repeated by mistake. Its result is a success (`done`) or `unknown`. */
type Repeats = Record<'done' | 'unknown', string[]>;

/**
 * Makes sure that an order isn't sent twice by mistake. An order is a request that must not be sent twice, such as a
 * payment. The `OrderJournal` knows the last order for each item, and the `SeenResults` of each request say which results
 * the user could see when they tapped.
 */
export class OrderGuard {
  private readonly journal: OrderJournal;
  private readonly running = new Set<RunningOrder>();
  /** The question that is about to open. Orders that are sent at the same moment share one question. */
  private question: { readonly repeats: Repeats; readonly answer: Promise<boolean> } | undefined;

  constructor(
    private readonly screen: Pick<ProtectionUi, 'showConfirm'>,
    clockOffset: () => number | undefined,
  ) {
    this.journal = new OrderJournal(clockOffset);
  }

  /** Reads the stored orders. This also sets `earlierResults`. */
  loadJournal(): Promise<void> {
    return this.journal.read();
  }

  /**
   * Returns the lines for which the user has already sent an order to this path, if they don't know its result: the order
   * is still running, no reply has come, or the app was killed during its batch.
   */
  async findUnconfirmed(path: string, lines: readonly string[]): Promise<ReadonlySet<string>> {
    const [keys] = await Promise.all([keysOf(path, lines.map(nameOf)), this.journal.read()]);
    const running = new Set([...this.running].flatMap((order) => order.keys));
    const { all } = this.journal;
    const isUnclear = (key: string) =>
      running.has(key) || (all.has(key) && all.get(key)!.number === undefined);
    return new Set(lines.filter((_, i) => isUnclear(keys[i]!)));
  }

  /**
   * Forgets that no reply came to an order. Pages call this when they have found out whether the order has succeeded.
   */
  async resolveUnconfirmed(path: string, target: string): Promise<void> {
    this.journal.resolve(await keysOf(path, [nameOf(target)]));
  }

  /** Finds the items of a batch that were ordered before, and whose results the user couldn't see. */
  async findRepeats<Item>(
    { path, idempotencyKey }: Pick<ApiRequest, 'path' | 'idempotencyKey'>,
    items: readonly Item[],
    seen: SeenResults,
  ): Promise<ReadonlyMap<Item, readonly LastOrder[]>> {
    const found = new Map<Item, readonly LastOrder[]>();
    if (!Array.isArray(idempotencyKey)) return found;
    await this.journal.read();
    // If the `idempotencyKey` has several fields, a key has several parts, separated by "|". For an item of a batch, only
    // the first part is known. So an item can match several orders.
    const unseen = new Map<string, LastOrder[]>();
    for (const [key, order] of this.journal.all) {
      if (seen.has(order)) continue;
      const [name = '', ...others] = key.split('|');
      if (others.length + 1 === Math.max(1, idempotencyKey.length))
        unseen.set(name, [...(unseen.get(name) ?? []), order]);
    }
    if (unseen.size === 0) return found; // the usual case: saves the hashing of all items
    const names = [...new Set(items.flatMap(targetsOfItem))];
    const keys = await keysOf(path, names);
    const orders = new Map(names.map((name, i) => [name, unseen.get(keys[i]!) ?? []]));
    for (const item of items) {
      const own = targetsOfItem(item).flatMap((name) => orders.get(name)!);
      if (own.length > 0) found.set(item, own);
    }
    return found;
  }

  /**
   * Must be called before a batch is sent. Asks the user one question about all items that `findRepeats` finds:
   *
   * - If the user agrees, these items can be sent without another question.
   * - If the user skips these items, only the other items are sent.
   * - If the user closes the question, nothing is sent.
   */
  async confirmRepeats<Item>(
    call: Pick<ApiRequest, 'path' | 'idempotencyKey'>,
    items: readonly Item[],
    seen: SeenResults,
  ): Promise<ConfirmedItems<Item>> {
    const found = await this.findRepeats(call, items, seen);
    if (found.size === 0) return { wanted: items, unknown: [] };
    const repeats = [...found.keys()];
    const isDone = (item: Item) => found.get(item)!.every((order) => order.isDone);
    const unknown = repeats.filter((item) => !isDone(item));
    const others = items.filter((item) => !found.has(item));
    const domainOf = (item: Item) => targetsOfItem(item).findLast(isDomainName) ?? '';
    const answer = await this.ask(
      { done: repeats.filter(isDone).map(domainOf), unknown: unknown.map(domainOf) },
      others.length > 0 ? t('跳过') : t('取消'),
    );
    if (answer) for (const order of [...found.values()].flat()) seen.allowRepeat(order);
    return { wanted: answer ? items : answer === false ? others : [], unknown };
  }

  /**
   * Asks the user whether to send these orders again. Resolves to undefined if the user closes the question without an
   * answer.
   */
  private ask({ done, unknown }: Repeats, cancel: string): Promise<boolean | undefined> {
    const part = (targets: readonly string[], question: string) =>
      targets.length === 0 ? [] : [question, domainsIn(targets)].filter(Boolean);
    const text = [
      ...part(done, t('上次操作已经成功。确定要重新提交吗？')),
      ...part(unknown, t('上次操作的结果未知，可能已经成功。确定要重新提交吗？')),
    ].join('<br>');
    return this.screen.showConfirm(text, { ok: t('确定'), cancel });
  }

  /**
   * Handles an order for an item whose last order is still running, or may have succeeded:
   *
   * - The same order is still running: the new order isn't sent. Both callers get the same reply.
   * - An order with other terms is still running, such as a lower bid: the new order waits for the reply to it.
   * - The last order has succeeded, but the user couldn't see that when they tapped: the app asks them first.
   * - No reply has come to the last order: the app always asks.
   */
  readonly preventDuplicates = async (request: Order, next: Send): Promise<Reply> => {
    const session = sessionStarted.count;
    const { path, signal } = request;
    const targets = targetsOf(request);
    const [keys] = await Promise.all([keysOf(path, targets), this.journal.read()]);
    const terms = termsOf(request);
    const earlier = [...this.running].filter((order) => order.keys.some((key) => keys.includes(key)));
    const same = earlier.find(
      (order) =>
        order.terms === terms &&
        order.keys.length === keys.length &&
        order.keys.every((key) => keys.includes(key)),
    );
    if (same) {
      same.pages.add(signal);
      return same.reply;
    }

    const pages = new WaitingPages();
    pages.add(signal);
    const own = { ...request, signal: pages.closeSignal };
    const send = async (): Promise<Reply> => {
      await Promise.allSettled(earlier.map(({ reply }) => reply));
      requireOpenPage(own);
      let results: readonly OrderResult[] = [];
      try {
        await this.requireConsent(request, keys);
        requireOpenPage(own);
        if (session !== sessionStarted.count) throw new Failure(notDoneText());
        const reply = await next(own);
        results = resultsOf(request, reply);
        return reply;
      } finally {
        // The consent to repeat an order with an unknown result counts only once. But if the server has replied with a
        // question, such as whether the user accepts a new price, their answer needs no second consent.
        for (const [i, key] of keys.entries()) {
          const last = this.journal.all.get(key);
          if (last?.isDone === false && results[i] !== 'asked') request.seen?.forbidRepeat(last);
        }
      }
    };
    const order: RunningOrder = {
      keys,
      terms,
      pages,
      reply: send().finally(() => {
        this.running.delete(order);
        pages.stop();
      }),
    };
    this.running.add(order);
    return order.reply;
  };

  /** Asks the user if they couldn't see the result of the last order for an item. Throws `Cancelled` if they decline. */
  private async requireConsent(request: Order, keys: readonly string[]): Promise<void> {
    const { seen = new SeenResults() } = request;
    const last = keys.map((key) => this.journal.all.get(key));
    const unseen = last.map((order) => (order && !seen.has(order) ? order : undefined));
    if (!unseen.some(Boolean)) return;
    const having = (isDone: boolean) => targetsOf(request).filter((_, i) => unseen[i]?.isDone === isDone);
    const repeats = this.question?.repeats ?? { done: [], unknown: [] };
    repeats.done.push(...having(true));
    repeats.unknown.push(...having(false));
    const ask = async () => {
      this.question = undefined;
      return (await this.ask(repeats, t('取消'))) === true;
    };
    this.question ??= { repeats, answer: sleep(0).then(ask) };
    if (!(await this.question.answer)) throw new Cancelled();
    for (const order of unseen) if (order) seen.allowRepeat(order);
  }

  /**
   * Writes each order into the journal before it is sent, and its result after the reply. If the app is killed before the
   * reply comes, the next start still knows that the order may have succeeded.
   */
  readonly recordOrders = async (request: Order, next: Send): Promise<Reply> => {
    const session = sessionStarted.count;
    const keys = await keysOf(request.path, targetsOf(request));
    await this.journal.begin(keys);
    let results: readonly OrderResult[] = keys.map(() => 'refused');
    try {
      if (session !== sessionStarted.count) throw new Failure(notDoneText());
      const reply = await next(request);
      results = resultsOf(request, reply);
      return reply;
    } catch (error) {
      if (error instanceof NoResponse) results = keys.map(() => 'unknown');
      throw error;
    } finally {
      this.endOrder(request, keys, results);
    }
  };

  private endOrder({ seen }: Order, keys: readonly string[], results: readonly OrderResult[]): void {
    const resultOf = new Map(keys.map((key, i) => [key, results[i] ?? 'unknown']));
    const done = this.journal.end(resultOf);
    if (!seen?.batch || seen.batch.aborted) return this.journal.markAsVisible(done);
    // A batch can contain several orders for the same item, such as two offers for one domain. The user wants all of them.
    for (const order of done) seen.allowRepeat(order);
    seen.batch.addEventListener('abort', () => this.journal.markAsVisible(done));
  }
}

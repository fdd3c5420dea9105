import { targetsOfItem } from '#/base/domain_names';
import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { sessionStarted } from '#/base/topics';
import { whenVisible } from '#/platform/device';
import { type ConfirmedItems, OrderedElsewhere } from '#/state/idempotent_call';
import type { LastOrder } from '#/state/tap';
import { OrderJournal, type OrderResult } from '#/storage/order_journal';
import { domainsIn, keysOf, nameOf, type OrderKind, resultsOf, targetsOf } from './order_targets';
import type { ProtectionUi } from './protection';
import {
  type ApiRequest,
  isOrder,
  notDoneText,
  type Order,
  type Reply,
  requireOpenPage,
  type Send,
} from './request';

/** The parts of a request that say which items it orders, and when the user has tapped. */
type NextOrder = OrderKind & Pick<ApiRequest, 'idempotencyKey' | 'tap' | 'signal'>;

/**
 * Makes sure that an order isn't sent twice by mistake. An order is a request that must not be sent twice, such as a
 * payment.
 *
 * **The app asks before it repeats an order whose result the user couldn't see when they tapped.** The `OrderJournal`
 * knows the last order for each item, and the `Tap` of each request knows which of them the user could see.
 */
export class OrderGuard {
  private readonly journal = new OrderJournal();
  /** The running order for each item. It may still wait for an earlier one, or for the user's answer. */
  private readonly running = new Map<string, Promise<unknown>>();

  constructor(private readonly screen: Pick<ProtectionUi, 'showConfirm'>) {}

  /**
   * Returns the lines for which the user has already sent such an order, if they may not know its result. The values say
   * whether the order has succeeded. Otherwise, its result is unknown.
   */
  async findUnconfirmed(kind: OrderKind, lines: readonly string[]): Promise<ReadonlyMap<string, boolean>> {
    const [keys] = await Promise.all([keysOf(kind, lines.map(nameOf)), this.journal.read()]);
    const found = new Map<string, boolean>();
    for (const [i, line] of lines.entries()) {
      const last = this.journal.all.get(keys[i]!);
      if (this.running.has(keys[i]!)) found.set(line, false);
      else if (last && !last.shownAt) found.set(line, last.isDone);
    }
    return found;
  }

  /**
   * Called when a page has found out whether the last orders for these targets have succeeded, and shows it. `askedAt` is
   * the time when the page has asked the server.
   */
  async resolveUnconfirmed(kind: OrderKind, targets: readonly string[], askedAt: number): Promise<void> {
    await this.journal.read();
    const isResolved = ({ shownAt, endedAt = 0 }: LastOrder) => shownAt === undefined && endedAt <= askedAt;
    // The usual case. Hashing the names of a long list would take long.
    if (![...this.journal.all.values()].some(isResolved)) return;
    const keys = await keysOf(kind, targets.map(nameOf));
    const orders = keys.flatMap((key) => this.journal.all.get(key) ?? []);
    whenVisible(() => this.journal.show(orders.filter(isResolved)));
  }

  /**
   * Must be called before a batch is sent. Asks the user one question about all items whose last order may be repeated by
   * mistake:
   *
   * - If the user agrees, all items can be sent.
   * - If the user skips these items, only the other items can be sent.
   * - If the user closes the question, nothing can be sent.
   */
  async confirmRepeats<Item>(request: NextOrder, items: readonly Item[]): Promise<ConfirmedItems<Item>> {
    const found = await this.findRepeats(request, items);
    const repeats = new Map([...found].map(([item, orders]) => [item, orders.every(({ isDone }) => isDone)]));
    if (repeats.size === 0) return { wanted: items, repeats };
    const others = items.filter((item) => !repeats.has(item));
    const domainOf = (item: Item) => targetsOfItem(item).findLast(isDomainName) ?? '';
    const named = [...repeats].map(([item, isDone]) => [domainOf(item), isDone] as const);
    const answer = await this.ask(named, others.length > 0 ? t('跳过') : t('取消'), request.signal);
    if (answer) for (const order of [...found.values()].flat()) request.tap.agree(order);
    return { wanted: answer ? items : answer === false ? others : [], repeats };
  }

  /** Finds the items whose last order may be repeated by mistake. First waits for the running orders for these items. */
  private async findRepeats<Item>(
    request: NextOrder,
    items: readonly Item[],
  ): Promise<ReadonlyMap<Item, readonly LastOrder[]>> {
    const found = new Map<Item, readonly LastOrder[]>();
    if (!isOrder(request)) return found;
    await this.journal.read();
    const isUnseen = (order: LastOrder) => !request.tap.canRepeat(order);
    // The usual case. Hashing the names of a large batch would take long.
    if (this.running.size === 0 && ![...this.journal.all.values()].some(isUnseen)) return found;

    const names = [...new Set(items.flatMap(targetsOfItem))];
    const keys = await keysOf(request, names);
    await Promise.allSettled(keys.flatMap((key) => this.running.get(key) ?? []));
    const orders = new Map(names.map((name, i) => [name, this.journal.all.get(keys[i]!)]));
    for (const item of items) {
      const unseen = targetsOfItem(item)
        .flatMap((name) => orders.get(name) ?? [])
        .filter(isUnseen);
      if (unseen.length > 0) found.set(item, unseen);
    }
    return found;
  }

  /**
   * Asks the user whether to repeat the last orders for these targets. Some of them are done, and the result of the others
   * is unknown. Resolves to undefined if the user closes the question without an answer, or has already left the page with
   * this `signal`.
   */
  private ask(
    repeats: readonly (readonly [target: string, isDone: boolean])[],
    cancel: string,
    signal: AbortSignal | undefined,
  ): Promise<boolean | undefined> {
    if (signal?.aborted) return Promise.resolve(undefined);
    const part = (which: boolean, question: string) => {
      const targets = repeats.flatMap(([target, isDone]) => (isDone === which ? [target] : []));
      return targets.length === 0 ? [] : [question, domainsIn(targets)].filter(Boolean);
    };
    const text = [
      ...part(true, t('上次操作已经成功。确定要重新提交吗？')),
      ...part(false, t('上次操作的结果未知，可能已经成功。确定要重新提交吗？')),
    ].join('<br>');
    return this.screen.showConfirm(text, { ok: t('确定'), cancel, signal });
  }

  /** An interceptor for orders. An order first waits for the running orders for the same items. */
  readonly preventDuplicates = async (request: Order, next: Send): Promise<Reply> => {
    const [keys] = await Promise.all([keysOf(request, targetsOf(request)), this.journal.read()]);
    const earlier = keys.flatMap((key) => this.running.get(key) ?? []);
    const reply = Promise.allSettled(earlier).then(() => this.sendIfWanted(request, keys, next));
    for (const key of keys) this.running.set(key, reply);
    return reply.finally(() => {
      for (const key of keys) if (this.running.get(key) === reply) this.running.delete(key);
    });
  };

  /**
   * Sends an order, after a question if necessary. Stores its result, so that the next order for the same items knows it.
   */
  private async sendIfWanted(request: Order, keys: readonly string[], next: Send): Promise<Reply> {
    const { tap, session } = request;
    const checkPageAndUser = () => {
      requireOpenPage(request);
      if (session !== sessionStarted.count) throw new Failure(notDoneText());
    };
    checkPageAndUser();
    const lastOrders = keys.map((key) => this.journal.all.get(key));
    await this.confirmRequest(request, lastOrders);
    await this.journal.begin(keys);
    let results: readonly OrderResult[] = [];
    try {
      checkPageAndUser();
      const reply = await next(request);
      results = resultsOf(request, reply);
      return reply;
    } catch (error) {
      const isSure = error instanceof Failure && !(error instanceof NoResponse);
      if (isSure) results = keys.map(() => 'refused');
      throw error;
    } finally {
      for (const [i, last] of lastOrders.entries())
        if (last && results[i] === 'asked') tap.batch?.asked.add(last);
      const resultOf = new Map(keys.map((key, i) => [key, results[i] ?? 'unknown']));
      const done = this.journal.end(resultOf, tap.batch);
      const show = () => this.journal.show(done);
      if (tap.batch) tap.batch.whenShown(show);
      else whenVisible(show);
    }
  }

  /**
   * Asks whether to repeat the last orders for these items, if the user couldn't see their result. Throws `Cancelled` if
   * the user declines. A running batch asks nothing: it leaves out the items that were ordered elsewhere.
   */
  private async confirmRequest(
    request: Order,
    lastOrders: readonly (LastOrder | undefined)[],
  ): Promise<void> {
    const { tap } = request;
    for (const last of lastOrders) if (last && tap.batch?.asked.delete(last)) tap.agree(last);
    const unseen = lastOrders.map((last) => (last && !tap.canRepeat(last) ? last : undefined));
    const repeats = targetsOf(request).flatMap((target, i) =>
      unseen[i] ? [[target, unseen[i].isDone] as const] : [],
    );
    if (repeats.length === 0) return;
    if (tap.batch)
      throw new OrderedElsewhere(new Map(repeats.map(([target, isDone]) => [nameOf(target), isDone])));
    const isWanted = await this.ask(repeats, t('取消'), request.signal);
    requireOpenPage(request); // if the page has closed the question, the user hasn't declined it
    if (!isWanted) throw new Cancelled();
    for (const last of unseen) if (last) tap.agree(last);
  }
}

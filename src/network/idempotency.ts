import { utf8ToBytes } from '@noble/hashes/utils.js';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { text } from '#/base/record';
import { sleep } from '#/base/sleep';
import { sessionStarted } from '#/base/topics';
import { toBase64 } from '#/platform/base64';
import { batchPages, type ConfirmedItems, targetsOfItem } from '#/state/idempotent_call';
import { currentAccount } from '#/storage';
import { type OrderResult, UnconfirmedRequests } from '#/storage/unconfirmed_requests';
import type { ProtectionUi } from './protection';
import {
  type ApiRequest,
  headerValues,
  type Interceptor,
  isOrder,
  notDoneText,
  type Order,
  type Reply,
  requireOpenPage,
} from './request';

// Makes sure that an order isn't sent twice by mistake. An order is a request that must not be sent twice, such as a
// payment or a transfer. This file uses these words:
//
// - Target: one of the ordered items, such as the domain "a.com". The `idempotencyKey` of a call names the request
//   fields with the targets. For `renewDomains` this is `['ym']`, the field with the domains.
// - Terms: all other fields of the request, such as the number of years.
// - Key: a hash of the account, the path and one target. Two orders with the same key are for the same item, even if
//   their terms differ.
// - Unconfirmed: the server may have done the order, but no reply came. The app asks the user before it sends such an
//   order again.

/** An order that waits for its reply. Its page may be closed already. */
interface InFlightRequest {
  readonly keys: readonly string[];
  /** All fields that aren't named in the `idempotencyKey`, as JSON. */
  readonly terms: string;
  readonly pages: WaitingPages;
  readonly reply: Promise<Reply>;
  /** The keys of the targets that the server has done, according to the reply. Empty if there is no reply. */
  readonly done: Promise<readonly string[]>;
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

/**
 * Two different orders can have the same path, such as a bid and the right to bid. The number of names in their
 * `idempotencyKey` distinguishes them.
 */
type OrderCall = Pick<Order, 'path' | 'idempotencyKey'>;

const isSameOrder = (a: OrderCall, b: OrderCall): boolean =>
  a.path === b.path && a.idempotencyKey.length === b.idempotencyKey.length;

/** A batch that is running. */
interface RunningBatch {
  readonly call: OrderCall;
  /** The ids and domains of all items. */
  readonly names: ReadonlySet<string>;
  /**
   * The ids and domains that several items have in common. For example, a batch can contain two orders for the same
   * domain. The user wants both orders. So after the first one has succeeded, the app sends the second one without a
   * question.
   */
  readonly repeated: ReadonlySet<string>;
  /** The keys of the items whose orders have succeeded. */
  readonly finished: string[];
}

const inFlight = new Set<InFlightRequest>();
const batches = new Set<RunningBatch>();
let unconfirmed = new UnconfirmedRequests();
/**
 * The orders that the user has agreed to send again, by their keys. The value is one of these:
 *
 * - An empty text: the user has agreed for a whole batch. The next order with this key is sent without a question.
 * - The terms of the last order: the server has replied with a question, such as whether the user accepts a new price.
 *   If the user accepts, the next order has other terms, such as the new price. It is sent without another question.
 *
 * If the next order has the same terms as the last one, the user hasn't accepted anything, but has started again. The
 * app then asks them if the server may already have done the order.
 */
const agreed = new Map<string, string>();

const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);
const batchOf = (order: OrderCall, target: string): RunningBatch | undefined =>
  [...batches].find(({ call, names }) => isSameOrder(call, order) && names.has(nameOf(target)));
/** Returns the `closeSignal` of the page whose batch sends this target. Undefined if there is no such page. */
function pageOf(target: string): AbortSignal | undefined {
  const found = [...batchPages].filter(({ names }) => names.has(nameOf(target)));
  return (found.find(({ page }) => !page?.aborted) ?? found[0])?.page;
}
const isField = (key: string, name: string): boolean => key === name || key.startsWith(`${name}[`);

/**
 * The request fields that usually contain the ids or domains of the changed items. `jxid` is the id of a DNS record.
 */
const USUAL = ['id', 'idlb', 'ym', 'ymlb', 'jxid'];

/**
 * Returns the targets of a request: the ids or domains of the items that it changes.
 *
 * If the `idempotencyKey` is an empty list, the only target is an empty text. Such an order is for something that the
 * account has only once, such as its membership.
 *
 * If the `idempotencyKey` has several fields, each value of the first field makes one target. The values of the other
 * fields are added to it, separated by "|".
 */
export function targetsOf(request: ApiRequest): readonly string[] {
  const named = (name: string) =>
    Object.entries(request.fields)
      .filter(([key]) => isField(key, name))
      // Indexed fields (`ym[0]`) aren't split: a transfer code may contain a comma.
      .flatMap(([key, value]) => (key === name && typeof value === 'string' ? value.split(/[,\n]/) : value));
  if (!isOrder(request)) return USUAL.flatMap(named).map(nameOf);
  const [first = [''], ...others] = request.idempotencyKey.map(named);
  return first.map((value) => [value, ...others.flat()].map(nameOf).join('|'));
}

const termsOf = ({ fields, idempotencyKey }: Order): string =>
  JSON.stringify(
    Object.entries(fields).filter(([key]) => !idempotencyKey.some((name) => isField(key, name))),
  );

/**
 * Returns the key of each target. The device stores these keys. They are hashes, so that the stored file doesn't show
 * what the user has bought.
 */
async function keysOf(path: string, targets: readonly string[]): Promise<readonly string[]> {
  const [account, { sha256 }] = await Promise.all([currentAccount.uid(), import('@noble/hashes/sha2.js')]);
  const digest = (part: string) => sha256(utf8ToBytes([account, path, part].join(' ')));
  const keyOf = (part: string) => toBase64(digest(part).subarray(0, 12));
  return targets.map((target) => target.split('|').map(keyOf).join('|'));
}

/**
 * Returns the lines for which the user has already sent an order to this path. The order is still running, or it may
 * have succeeded.
 */
export async function findUnconfirmed(path: string, lines: readonly string[]): Promise<ReadonlySet<string>> {
  const [keys] = await Promise.all([keysOf(path, lines.map(nameOf)), unconfirmed.read()]);
  const known = new Set([...unconfirmed.keys, ...[...inFlight].flatMap((order) => order.keys)]);
  return new Set(lines.filter((_, i) => known.has(keys[i]!)));
}

/**
 * Forgets that no reply came to an order. Pages call this when they have found out whether the order has succeeded. The
 * next order for the same target is then sent without a question.
 */
export async function resolveUnconfirmed(path: string, target: string): Promise<void> {
  unconfirmed.remove(await keysOf(path, [nameOf(target)]));
}

let screen: Pick<ProtectionUi, 'showConfirm'>;

/**
 * The targets that the app would order a second time. The first order has succeeded (`done`), or its result is unknown
 * (`unknown`).
 */
interface Repeats {
  readonly done: readonly string[];
  readonly unknown: readonly string[];
}

/** How many domains a message names. A longer list would push the question or its buttons off the screen. */
const MAX_NAMES = 5;

/** Returns the domains among these targets as a text. The text is empty if there are none. */
function domainsIn(targets: readonly string[]): string {
  const domains = [...new Set(targets.map(nameOf).filter(isDomainName).map(toDisplayDomain))];
  const count = domains.length > MAX_NAMES ? t('等{count}个域名', { count: domains.length }) : '';
  return domains.slice(0, MAX_NAMES).join('、') + count;
}

/** Returns the domains that a request concerns, as a text. */
export const domainsOf = (request: ApiRequest): string =>
  domainsIn(targetsOf({ ...request, idempotencyKey: undefined }));

/**
 * Whether the request belongs to a running batch. The batch tells the user the result of each item. Its requests have
 * no `signal`, because they continue when the page is closed.
 */
export const isInBatch = (request: ApiRequest): boolean =>
  isOrder(request) && !request.signal && targetsOf(request).some((target) => batchOf(request, target));

/**
 * Asks the user whether to send these orders again. Resolves to undefined if the user closes the question without an
 * answer.
 */
function askToRepeat({ done, unknown }: Repeats, cancel: string): Promise<boolean | undefined> {
  const part = (targets: readonly string[], question: string) =>
    targets.length === 0 ? [] : [question, domainsIn(targets)].filter(Boolean);
  const text = [
    ...part(done, t('上次操作已经成功。确定要重新提交吗？')),
    ...part(unknown, t('上次操作的结果未知，可能已经成功。确定要重新提交吗？')),
  ].join('<br>');
  return screen.showConfirm(text, { ok: t('确定'), cancel });
}

/**
 * Must be called before a batch is sent. Asks the user one question about all items that the server may already have
 * done:
 *
 * - If the user agrees, these items are sent again without another question.
 * - If the user skips these items, only the other items are sent.
 * - If the user closes the question, nothing is sent.
 *
 * `signal` must be aborted when the batch has ended.
 */
export async function confirmRepeats<Item>(
  call: Pick<ApiRequest, 'path' | 'idempotencyKey'>,
  items: readonly Item[],
  signal: AbortSignal,
): Promise<ConfirmedItems<Item>> {
  if (!isOrder(call)) return { wanted: items, unknown: [] };
  await unconfirmed.read();
  const found = await findRepeats(call, items);
  const isDone = (item: Item) => found.get(item)!.every((key) => unconfirmed.isFinished(key));
  const repeats = [...found.keys()];
  const done = repeats.filter(isDone);
  const unknown = repeats.filter((item) => !isDone(item));
  if (repeats.length > 0) {
    const domainOf = (item: Item) => targetsOfItem(item).findLast(isDomainName) ?? '';
    const others = items.filter((item) => !found.has(item));
    const answer = await askToRepeat(
      { done: done.map(domainOf), unknown: unknown.map(domainOf) },
      others.length > 0 ? t('跳过') : t('取消'),
    );
    if (!answer) {
      const wanted = answer === false ? others : [];
      if (wanted.length > 0) addBatch(call, items, signal);
      return { wanted, unknown };
    }
    const again = [...found.values()].flat();
    for (const key of again) agreed.set(key, '');
    signal.addEventListener('abort', () => {
      for (const key of again) if (agreed.get(key) === '') agreed.delete(key);
    });
  }
  addBatch(call, items, signal);
  return { wanted: items, unknown };
}

/** Finds the items that the server may already have done. Returns each of them with the stored keys that match it. */
async function findRepeats<Item>(
  { path, idempotencyKey }: OrderCall,
  items: readonly Item[],
): Promise<ReadonlyMap<Item, readonly string[]>> {
  const found = new Map<Item, readonly string[]>();
  if (unconfirmed.keys.length === 0) return found; // the usual case: saves the hashing of all items
  // If the `idempotencyKey` has several fields, a stored key has several parts, separated by "|". For an item of a
  // batch, only the first part is known. So an item can match several stored keys.
  const ways = new Map<string, string[]>();
  for (const key of unconfirmed.keys) {
    const parts = key.split('|');
    const [name = ''] = parts;
    if (parts.length === Math.max(1, idempotencyKey.length)) ways.set(name, [...(ways.get(name) ?? []), key]);
  }
  const names = [...new Set(items.flatMap(targetsOfItem))];
  const hashes = await keysOf(path, names);
  const matches = new Map(names.map((name, i) => [name, ways.get(hashes[i]!) ?? []]));
  for (const item of items) {
    const keys = targetsOfItem(item).flatMap((name) => matches.get(name)!);
    // The server may have answered the last order with a question, such as whether the user accepts a new price. If the
    // user has accepted, the batch only sends their answer. So the app doesn't ask whether to repeat the order.
    if (keys.some((key) => !agreed.get(key))) found.set(item, keys);
  }
  return found;
}

/**
 * Registers a batch that is about to start. Until it has ended, the device remembers which items are done. If the app
 * is killed before that, or the user enters the same items on another page, the app asks before it sends them again.
 */
function addBatch(call: OrderCall, items: readonly unknown[], signal: AbortSignal): void {
  const [names, repeated] = [new Set<string>(), new Set<string>()];
  for (const item of items)
    for (const name of new Set(targetsOfItem(item))) (names.has(name) ? repeated : names).add(name);
  const batch: RunningBatch = { call, names, repeated, finished: [] };
  batches.add(batch);
  signal.addEventListener('abort', () => {
    batches.delete(batch);
    unconfirmed.endBatch(batch.finished);
  });
}

/**
 * Makes sure that an order isn't sent twice by mistake, for example when two pages pay for the same domain. All other
 * requests pass unchanged.
 *
 * If an order for the same target is already running, there are two cases:
 *
 * - The terms are equal: the new order isn't sent. Both callers get the reply to the first order.
 * - The terms differ, such as the price of a bid: the new order waits for the reply to the first order. If the first
 *   order may have succeeded, the app asks the user before it sends the new order.
 *
 * The app also asks the user if no reply came to an earlier order for the same target. It remembers such orders even
 * after a restart.
 */
export function preventDuplicates(user: typeof screen): Interceptor {
  screen = user;
  unconfirmed = new UnconfirmedRequests();
  inFlight.clear();
  batches.clear();
  let question:
    | { readonly repeats: Record<keyof Repeats, string[]>; readonly answer: Promise<boolean> }
    | undefined;

  /**
   * Asks the user whether to send these orders again. If several requests are sent at the same moment, the user gets
   * only one question about all of them.
   */
  function agrees({ done, unknown }: Repeats): Promise<boolean> {
    const repeats = question?.repeats ?? { done: [], unknown: [] };
    repeats.done.push(...done);
    repeats.unknown.push(...unknown);
    const ask = async () => {
      question = undefined;
      return (await askToRepeat(repeats, t('取消'))) === true;
    };
    question ??= { repeats, answer: sleep(0).then(ask) };
    return question.answer;
  }

  return async (request, next) => {
    if (!isOrder(request)) {
      const reply = await next(request);
      unconfirmed.setServerTime(headerValues(reply.headers, 'date')[0] ?? '');
      return reply;
    }
    const session = sessionStarted.count;
    const { path } = request;
    const targets = targetsOf(request);
    const page = request.signal ?? pageOf(targets[0] ?? '');
    const [keys] = await Promise.all([keysOf(path, targets), unconfirmed.read()]);
    const terms = termsOf(request);
    const before = [...inFlight].filter((order) => order.keys.some((key) => keys.includes(key)));
    const same = before.find(
      (order) => order.terms === terms && new Set([...order.keys, ...keys]).size === order.keys.length,
    );
    if (same && same.keys.length === keys.length) {
      same.pages.add(page);
      return same.reply;
    }

    const pages = new WaitingPages();
    pages.add(page);
    const own = { ...request, signal: pages.closeSignal };
    const send = async (): Promise<Reply> => {
      const doneBefore = new Set((await Promise.all(before.map(({ done }) => done))).flat());
      const hasAgreed = (key: string) => (agreed.get(key) ?? terms) !== terms;
      const isDone = (key: string) => doneBefore.has(key) || (unconfirmed.isFinished(key) && !hasAgreed(key));
      const isUnknown = (key: string) => !isDone(key) && unconfirmed.has(key) && !hasAgreed(key);
      const isWanted = (target: string) =>
        !request.signal && batchOf(request, target)?.repeated.has(nameOf(target));
      const repeats = {
        done: targets.filter((target, i) => isDone(keys[i]!) && !isWanted(target)),
        unknown: targets.filter((_, i) => isUnknown(keys[i]!)),
      };
      for (const key of keys) agreed.delete(key);
      requireOpenPage(own);
      if (repeats.done.length + repeats.unknown.length > 0 && !(await agrees(repeats))) throw new Cancelled();
      requireOpenPage(own);
      if (session !== sessionStarted.count) throw new Failure(notDoneText());
      const reply = await next(own);
      // The reply can be a question, such as whether the user accepts a new price. If they accept, the order is sent
      // again with their answer. The app then needn't ask whether to repeat the order.
      const results = resultsOf(request, reply);
      for (const [i, key] of keys.entries()) if (results[i] === 'asked') agreed.set(key, terms);
      return reply;
    };
    const reply = send().finally(() => {
      inFlight.delete(order);
      pages.stop();
    });
    const done = reply.then(
      (answer) => {
        const results = resultsOf(request, answer);
        return keys.filter((_, i) => results[i] === 'done');
      },
      () => [],
    );
    const order: InFlightRequest = { keys, terms, pages, reply, done };
    inFlight.add(order);
    return order.reply;
  };
}

/** Returns the result of each target of an order, according to the reply. */
function resultsOf(request: Order, reply: Reply): readonly OrderResult[] {
  const { failure } = reply;
  if (!failure && request.resultsOf) return request.resultsOf(reply);
  const all = failure instanceof NoResponse ? 'unknown' : failure || reply.code < 1 ? 'refused' : 'done';
  return targetsOf(request).map(() => all);
}

/**
 * Stores the keys of an order on the device before the order is sent, and stores the results after the reply. If the
 * app is killed before the reply comes, the next start still knows that the order may have succeeded.
 */
export const rememberSent: Interceptor = async (request, next) => {
  if (!isOrder(request)) return next(request);
  const session = sessionStarted.count;
  const targets = targetsOf(request);
  const keys = await keysOf(request.path, targets);
  await unconfirmed.begin(keys);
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
    const inBatch = new Set<string>();
    for (const [i, key] of keys.entries()) {
      const batch = results[i] === 'done' ? batchOf(request, targets[i]!) : undefined;
      batch?.finished.push(key);
      if (batch) inBatch.add(key);
    }
    unconfirmed.end(new Map(keys.map((key, i) => [key, results[i] ?? 'unknown'])), inBatch);
  }
};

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
  type Interceptor,
  isOrder,
  notDoneText,
  type Order,
  type Reply,
  requireOpenPage,
} from './request';

// Prevents a payment, a transfer or a similar operation from being done twice by mistake.
//
// Such a call has an `idempotencyKey`: the names of the request fields that identify what the request changes. For
// `renewDomains` this is `['ym']`, the field with the domains. The values of these fields are the targets of the
// request, such as "a.com". Two requests are the same operation if their account, path and target are equal. A hash of
// these three is the key of the operation.
//
// All other fields are the terms, such as the number of years. Requests for the same operation can have other terms.
//
// An operation is unconfirmed if the server may have done it, but its reply was lost. The app must not simply send it
// again, so it asks the user first.

/** A request that is in flight. Its page may be closed already. */
interface InFlightRequest {
  readonly keys: readonly string[];
  /** All fields that don't identify a target, as JSON. */
  readonly terms: string;
  readonly pages: WaitingPages;
  readonly reply: Promise<Reply>;
  /** The keys of the targets that the reply names as done. Empty if there is no reply. */
  readonly done: Promise<readonly string[]>;
}

/**
 * The pages that wait for the reply to the same request. `closeSignal` is aborted when all of them are closed. Until
 * then, the server can still ask the user something, such as a captcha.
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

  /** Called when the request has ended. Otherwise, a page would keep a listener for each item of a batch. */
  stop(): void {
    this.reply.abort();
  }
}

/** Two calls with the same path can be different orders, such as a bid and the right to bid: see `isSameOrder`. */
type OrderCall = Pick<Order, 'path' | 'idempotencyKey'>;

const isSameOrder = (a: OrderCall, b: OrderCall): boolean =>
  a.path === b.path && a.idempotencyKey.length === b.idempotencyKey.length;

/** A batch that is running. */
interface RunningBatch {
  readonly call: OrderCall;
  /** The ids and domains of all items. */
  readonly names: ReadonlySet<string>;
  /**
   * The ids and domains that several items have in common, such as the domain of two orders. The user wants all of
   * these orders. So after the first order has succeeded, the second one is sent without a question.
   */
  readonly repeated: ReadonlySet<string>;
  /** The keys of the items that are done. */
  readonly finished: string[];
}

const inFlight = new Set<InFlightRequest>();
const batches = new Set<RunningBatch>();
let unconfirmed = new UnconfirmedRequests();
/**
 * The keys of the operations that the user has already agreed to repeat. Their next request is sent without a question,
 * unless its terms are equal to the value in this map.
 *
 * The value is empty if the user has agreed for a batch. Otherwise, it contains the terms to which the server has
 * replied with a question, such as whether a new price is accepted. If the user accepts, the next request has other
 * terms. A request with the same terms means that the user has started the operation again. The user is then asked
 * again.
 */
const agreed = new Map<string, string>();

const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);
const batchOf = (order: OrderCall, target: string): RunningBatch | undefined =>
  [...batches].find(({ call, names }) => isSameOrder(call, order) && names.has(nameOf(target)));
/** Returns the page from which a batch sends this target. Undefined if there is none. */
function pageOf(target: string): AbortSignal | undefined {
  const found = [...batchPages].filter(({ names }) => names.has(nameOf(target)));
  return (found.find(({ page }) => !page?.aborted) ?? found[0])?.page;
}
const isField = (key: string, name: string): boolean => key === name || key.startsWith(`${name}[`);

/** The fields that contain the ids or domains in most requests. `jxid` is the id of a DNS record. */
const USUAL = ['id', 'idlb', 'ym', 'ymlb', 'jxid'];

/**
 * Returns the targets of a request: the ids or domains of what it changes. If the `idempotencyKey` is an empty list,
 * the only target is an empty text: the account has the thing only once, such as a membership.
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
 * Returns the key of the operation for each target. The device stores these keys. They are hashes, so that the stored
 * file doesn't show what the user has bought.
 */
async function keysOf(path: string, targets: readonly string[]): Promise<readonly string[]> {
  const [account, { sha256 }] = await Promise.all([currentAccount.uid(), import('@noble/hashes/sha2.js')]);
  const digest = (part: string) => sha256(utf8ToBytes([account, path, part].join(' ')));
  const keyOf = (part: string) => toBase64(digest(part).subarray(0, 12));
  return targets.map((target) => target.split('|').map(keyOf).join('|'));
}

/** Returns those lines for which the server may already have done this request, or the request is in flight. */
export async function findUnconfirmed(path: string, lines: readonly string[]): Promise<ReadonlySet<string>> {
  const [keys] = await Promise.all([keysOf(path, lines.map(nameOf)), unconfirmed.read()]);
  const known = new Set([...unconfirmed.keys, ...[...inFlight].flatMap((order) => order.keys)]);
  return new Set(lines.filter((_, i) => known.has(keys[i]!)));
}

/**
 * Forgets that the reply to a request was lost. Pages call this when they have found out what happened to the request.
 * The next request for the same target is then sent without a question.
 */
export async function resolveUnconfirmed(path: string, target: string): Promise<void> {
  unconfirmed.remove(await keysOf(path, [nameOf(target)]));
}

let screen: Pick<ProtectionUi, 'showConfirm'>;

/** The targets that the user must agree to repeat. */
interface Repeats {
  readonly done: readonly string[];
  readonly unknown: readonly string[];
}

/** How many domains a message names. A longer list would move a question or its buttons out of sight. */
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
 * Whether a running batch has sent the request. The batch tells the user the result of each item. Its requests have no
 * `signal`, because they don't end with their page.
 */
export const isInBatch = (request: ApiRequest): boolean =>
  isOrder(request) && !request.signal && targetsOf(request).some((target) => batchOf(request, target));

/** Asks the user whether to send requests again. Resolves with undefined if the user closes the question. */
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
 * Call this before a batch is sent. `signal` must be aborted when the batch has ended. Asks the user one question about
 * all items that the server may already have done. If the user agrees, these items are sent without another question.
 * If the user closes the question, nothing may be sent.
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

/** Finds the items that the server may already have done, with the stored keys that match each of them. */
async function findRepeats<Item>(
  { path, idempotencyKey }: OrderCall,
  items: readonly Item[],
): Promise<ReadonlyMap<Item, readonly string[]>> {
  const found = new Map<Item, readonly string[]>();
  if (unconfirmed.keys.length === 0) return found; // the usual case; saves the hashing of all items
  // A stored key can have several parts, separated by "|". An item only has the first part, so several stored keys can
  // match it.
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
    // Leaves out an item if the user has already agreed to repeat it, and now only answers a question of the server.
    if (keys.some((key) => !agreed.get(key))) found.set(item, keys);
  }
  return found;
}

/**
 * Keeps the finished items of a batch on the device until the batch has ended. If the app is killed before that, or the
 * user enters the same items on another page, the user is asked about them.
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
 * Prevents an operation from being done twice by mistake, for example when two pages pay for the same domain. Only
 * handles requests whose `idempotencyKey` is a list of fields.
 *
 * If a request for the same operation is already in flight, there are two cases:
 *
 * - The terms are equal: the new request isn't sent. Both callers get the reply to the first one.
 * - The terms differ, such as the price of a bid: the new request waits for the reply to the first one. If the first
 *   one has succeeded, the user is asked before the new request is sent.
 *
 * The user is also asked if the operation is unconfirmed: the reply to an earlier request was lost, even in an earlier
 * run of the app.
 */
export function preventDuplicates(user: typeof screen): Interceptor {
  screen = user;
  unconfirmed = new UnconfirmedRequests();
  inFlight.clear();
  batches.clear();
  let question:
    | { readonly repeats: Record<keyof Repeats, string[]>; readonly answer: Promise<boolean> }
    | undefined;

  /** Asks the user one question about all requests that are sent at the same moment. */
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
      unconfirmed.setServerTime(dateOf(reply));
      return reply;
    }
    const session = sessionStarted.count;
    const { path } = request;
    const targets = targetsOf(request);
    // If a batch sends all targets, `confirmRepeats` has already read the stored keys.
    const isRead = targets.every((target) => batchOf(request, target));
    const page = request.signal ?? pageOf(targets[0] ?? '');
    const [keys] = await Promise.all([keysOf(path, targets), isRead || unconfirmed.read()]);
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
      // The reply may ask the user to confirm something, such as a price. If they do, the request is sent again with
      // the confirmation. The user has then already agreed to repeat it.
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

const dateOf = ({ headers }: Reply): string =>
  headers.find(([name]) => name.toLowerCase() === 'date')?.[1] ?? '';

/** Returns what the reply says about each target of an order. */
function resultsOf(request: Order, reply: Reply): readonly OrderResult[] {
  const { failure } = reply;
  if (!failure && request.resultsOf) return request.resultsOf(reply);
  const all = failure instanceof NoResponse ? 'unknown' : failure || reply.code < 1 ? 'refused' : 'done';
  return targetsOf(request).map(() => all);
}

/**
 * Stores the keys of an order before it is sent, and its results after the reply. If the app is killed before the reply
 * comes, the next start knows that the server may have done the order.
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

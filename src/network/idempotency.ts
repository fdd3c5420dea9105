import { utf8ToBytes } from '@noble/hashes/utils.js';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { int, text } from '#/base/record';
import { sleep } from '#/base/sleep';
import { sessionStarted } from '#/base/topics';
import { toBase64 } from '#/platform/base64';
import { targetsOfItem } from '#/state/idempotent_call';
import { currentAccount } from '#/storage';
import { UnconfirmedRequests } from '#/storage/unconfirmed_requests';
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
  readonly onlyCode1?: boolean;
  readonly pages: WaitingPages;
  readonly reply: Promise<Reply>;
}

/**
 * The pages that wait for the reply to the same request. `closeSignal` is aborted when all of them are closed. Until
 * then, the server can still ask the user something, such as a captcha.
 */
class WaitingPages {
  private readonly open = new Set<AbortSignal | undefined>();
  private readonly end = new AbortController();
  readonly closeSignal = this.end.signal;

  add(page: AbortSignal | undefined): void {
    this.open.add(page);
    const leave = () => {
      this.open.delete(page);
      if (this.open.size === 0) this.end.abort();
    };
    if (page?.aborted) leave();
    else page?.addEventListener('abort', leave, { once: true });
  }
}

const inFlight = new Set<InFlightRequest>();
let unconfirmed = new UnconfirmedRequests();
/**
 * The keys of the operations that the user has already agreed to repeat. Their next request is sent without a question,
 * unless its terms are equal to the value in this map.
 *
 * The value is empty if the user has agreed for a batch. Otherwise, it contains the terms to which the server has
 * replied with a question, such as whether a new price is accepted. If the user accepts, the next request has other
 * terms. If it has the same terms, the user has started again, and must be asked again.
 */
const agreed = new Map<string, string>();

const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);
const isField = (key: string, name: string): boolean => key === name || key.startsWith(`${name}[`);

/** The fields that contain the ids or domains in most requests. */
const USUAL = ['id', 'idlb', 'ym', 'ymlb'];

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
  const [account, { sha256 }] = await Promise.all([
    currentAccount.uid(),
    import('@noble/hashes/sha2.js'),
    unconfirmed.read(),
  ]);
  const digest = (part: string) => sha256(utf8ToBytes([account, path, part].join(' ')));
  const keyOf = (part: string) => toBase64(digest(part).subarray(0, 12));
  return targets.map((target) => target.split('|').map(keyOf).join('|'));
}

/**
 * Stores that the server may have done this request for these targets. The user is asked before the next request for
 * them.
 */
export async function markUnconfirmed(path: string, targets: readonly string[]): Promise<void> {
  unconfirmed.add(await keysOf(path, targets));
}

/**
 * Call this when the server has certainly done the request for these targets. Don't call it after a refusal: an earlier
 * request without a reply may still have succeeded. It may even be the reason for the refusal, because it has spent the
 * money.
 */
export async function markConfirmed(path: string, targets: readonly string[]): Promise<void> {
  unconfirmed.remove(await keysOf(path, targets));
}

/** Whether the server may already have done this request for `target`, or the request is in flight. */
export async function isUnconfirmed(path: string, target: string): Promise<boolean> {
  const [key] = await keysOf(path, [nameOf(target)]);
  return unconfirmed.has(key!) || [...inFlight].some(({ keys }) => keys.includes(key!));
}

/**
 * For pages that have found out what happened to a request without a reply. The user isn't asked before the next
 * request.
 */
export const resolveUnconfirmed = (path: string, target: string): Promise<void> =>
  markConfirmed(path, [nameOf(target)]);

let screen: Pick<ProtectionUi, 'showConfirm'>;

/**
 * Asks the user whether to send a request again. `isDone` says whether the earlier request has certainly succeeded.
 * Resolves with undefined if the user closes the question.
 */
function askToRepeat(
  targets: readonly string[],
  isDone: boolean,
  cancel: string,
): Promise<boolean | undefined> {
  const question = isDone
    ? t('上次操作已经成功。确定要重新提交吗？')
    : t('上次操作的结果未知，可能已经成功。确定要重新提交吗？');
  const domains = targets.map(nameOf).filter(isDomainName).map(toDisplayDomain).join('、');
  return screen.showConfirm(domains ? `${domains}<br>${question}` : question, { ok: t('确定'), cancel });
}

/**
 * Asks the user one question about all items of a batch that the server may already have done. If the user agrees,
 * these items are sent without another question until `signal` is aborted.
 *
 * Returns the items that the user doesn't want to repeat. Returns undefined if the user closes the question: nothing
 * may be sent then.
 */
export async function confirmRepeats<Item>(
  path: string,
  items: readonly Item[],
  signal: AbortSignal,
): Promise<readonly Item[] | undefined> {
  await unconfirmed.read();
  if (unconfirmed.keys.length === 0) return []; // the usual case; saves the hashing of all items
  // A stored key can have several parts, separated by "|". An item only has the first part, so several stored keys can
  // match it.
  const ways = new Map<string, string[]>();
  for (const key of unconfirmed.keys) {
    const [name = ''] = key.split('|');
    const others = ways.get(name);
    if (others) others.push(key);
    else ways.set(name, [key]);
  }
  const keys = new Map<Item, readonly string[]>();
  for (const item of items) {
    const own = (await keysOf(path, targetsOfItem(item))).flatMap((name) => ways.get(name) ?? []);
    if (own.length > 0) keys.set(item, own);
  }
  const repeats = [...keys.keys()];
  if (repeats.length === 0) return [];
  const areOthers = repeats.length < items.length;
  const names = [...new Set(repeats.flatMap(targetsOfItem))];
  const answer = await askToRepeat(names, false, areOthers ? t('跳过') : t('取消'));
  if (!answer) return answer === false ? repeats : undefined;
  const again = [...keys.values()].flat();
  for (const key of again) agreed.set(key, '');
  signal.addEventListener('abort', () => again.forEach((key) => agreed.delete(key)));
  return [];
}

/**
 * Prevents an operation from being done twice by mistake, for example when two pages pay for the same domain. Only
 * handles requests whose `idempotencyKey` is a list of fields.
 *
 * If a request for the same operation is already in flight, there are two cases:
 *
 * - The terms are equal: the new request isn't sent. Both callers get the reply to the first one.
 * - The terms differ, such as the price of a bid: the new request waits for the reply to the first one.
 *
 * The user is then asked before the new request is sent, if the first one has succeeded. The user is also asked if the
 * operation is unconfirmed: the reply to an earlier request was lost, even in an earlier run of the app.
 */
export function preventDuplicates(user: typeof screen): Interceptor {
  screen = user;
  unconfirmed = new UnconfirmedRequests();
  inFlight.clear();
  let question: { readonly targets: Set<string>; readonly answer: Promise<boolean> } | undefined;

  /** Asks the user one question about all requests that are sent at the same moment. */
  function agrees(repeats: readonly string[], isDone: boolean): Promise<boolean> {
    const targets = question?.targets ?? new Set<string>();
    for (const target of repeats) targets.add(target);
    const ask = async () => {
      question = undefined;
      return (await askToRepeat([...targets], isDone, t('取消'))) === true;
    };
    question ??= { targets, answer: sleep(0).then(ask) };
    return question.answer;
  }

  return async (request, next) => {
    if (!isOrder(request)) return next(request);
    const session = sessionStarted.count;
    const targets = targetsOf(request);
    const keys = await keysOf(request.path, targets);
    const terms = termsOf(request);
    const before = [...inFlight].filter((order) => order.keys.some((key) => keys.includes(key)));
    const same = before.find(
      (order) => order.terms === terms && new Set([...order.keys, ...keys]).size === order.keys.length,
    );
    if (same && same.keys.length === keys.length) {
      same.pages.add(request.signal);
      return same.reply;
    }

    const pages = new WaitingPages();
    pages.add(request.signal);
    const own = { ...request, signal: pages.closeSignal };
    const send = async (): Promise<Reply> => {
      const done = await Promise.all(before.map(hasSucceeded));
      const isDone = (key: string) => before.some((order, at) => done[at] && order.keys.includes(key));
      const isRepeat = (key: string) =>
        isDone(key) || (unconfirmed.has(key) && (agreed.get(key) ?? terms) === terms);
      const repeats = targets.filter((_, i) => isRepeat(keys[i]!));
      for (const key of keys) agreed.delete(key);
      if (repeats.length > 0) {
        // A request for several targets can succeed although one of them has failed. So it isn't certain that these
        // targets are done.
        const isSure =
          before.every((order) => order.keys.length === 1) && !keys.some((key) => unconfirmed.has(key));
        requireOpenPage(own);
        if (!(await agrees(repeats, isSure))) {
          await markUnconfirmed(request.path, repeats); // the next attempt must ask again
          throw new Cancelled();
        }
      }
      if (session !== sessionStarted.count) throw new Failure(notDoneText());
      const reply = await next(own);
      // The reply may ask the user to confirm something, such as a price. If they do, the request is sent again with
      // the confirmation. The user has then already agreed to repeat it.
      for (const key of keys) if (reply.code < 1 && int(reply.json.ty) >= 1) agreed.set(key, terms);
      return reply;
    };
    const reply = send().finally(() => inFlight.delete(order));
    const order: InFlightRequest = { keys, terms, onlyCode1: request.onlyCode1, pages, reply };
    inFlight.add(order);
    return order.reply;
  };
}

/**
 * Stores the keys of a request before it is sent. If the app is killed before the reply comes, the next start knows
 * that the server may have done the request.
 */
export const rememberSent: Interceptor = async (request, next) => {
  if (!isOrder(request)) return next(request);
  const session = sessionStarted.count;
  const keys = await keysOf(request.path, targetsOf(request));
  await unconfirmed.begin(keys);
  const reply = session === sessionStarted.count ? next(request) : Promise.reject(new Failure(notDoneText()));
  const failure = await reply.then(
    (answer) => answer.failure,
    (error: unknown) => error,
  );
  unconfirmed.end(keys, failure instanceof NoResponse);
  return reply;
};

const hasSucceeded = ({ reply, onlyCode1 }: InFlightRequest): Promise<boolean> =>
  reply.then(
    ({ code }) => (onlyCode1 ? code === 1 : code >= 1),
    () => false,
  );

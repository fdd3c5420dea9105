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

/** What is on its way, also from a page that was left. */
interface InFlightRequest {
  readonly keys: readonly string[];
  /** How much, to whom, by which way: what it says beside its things. */
  readonly terms: string;
  readonly onlyCode1?: boolean;
  readonly pages: WaitingPages;
  readonly reply: Promise<Reply>;
}

/** The pages that share an order. As long as one of them is open, the server may want something of its user first. */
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
/** The user wants these again, and has just said so: on any terms but these, to which the server has asked something. */
const agreed = new Map<string, string>();

const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);
const isField = (key: string, name: string): boolean => key === name || key.startsWith(`${name}[`);

/** What most requests name: the ids or domains of what they change. */
const USUAL = ['id', 'idlb', 'ym', 'ymlb'];

/** The ids or domains that a request changes; one without a name for what the account has once. */
export function targetsOf(request: ApiRequest): readonly string[] {
  const named = (name: string) =>
    Object.entries(request.fields)
      .filter(([key]) => isField(key, name))
      // One of a row is one thing: its transfer code may have a comma.
      .flatMap(([key, value]) => (key === name && typeof value === 'string' ? value.split(/[,\n]/) : value));
  if (!isOrder(request)) return USUAL.flatMap(named).map(nameOf);
  const [first = [''], ...others] = request.idempotencyKey.map(named);
  return first.map((value) => [value, ...others.flat()].map(nameOf).join('|'));
}

const termsOf = ({ fields, idempotencyKey }: Order): string =>
  JSON.stringify(
    Object.entries(fields).filter(([key]) => !idempotencyKey.some((name) => isField(key, name))),
  );

/** They lie on the device, where nobody should read in them who has ordered what. */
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

/** Remembers what may have been done: the next order for it asks first. */
export async function markUnconfirmed(path: string, targets: readonly string[]): Promise<void> {
  unconfirmed.add(await keysOf(path, targets));
}

/** These are done. A refusal says nothing of an earlier order without an answer: that may be why there is no money left. */
export async function markConfirmed(path: string, targets: readonly string[]): Promise<void> {
  unconfirmed.remove(await keysOf(path, targets));
}

/** Whether it may have been done already, or is about to be. */
export async function isUnconfirmed(path: string, target: string): Promise<boolean> {
  const [key] = await keysOf(path, [nameOf(target)]);
  return unconfirmed.has(key!) || [...inFlight].some(({ keys }) => keys.includes(key!));
}

/** Whoever has found out what became of it needn't ask the user. */
export const resolveUnconfirmed = (path: string, target: string): Promise<void> =>
  markConfirmed(path, [nameOf(target)]);

let screen: Pick<ProtectionUi, 'showConfirm'>;

/** Nothing when the user leaves the question. */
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
 * One question for all items of a batch that may have been done already; a yes holds until `signal` ends. Answers those
 * that the user doesn't want done again, or nothing when none of the batch is to go.
 */
export async function confirmRepeats<Item>(
  path: string,
  items: readonly Item[],
  signal: AbortSignal,
): Promise<readonly Item[] | undefined> {
  await unconfirmed.read();
  if (unconfirmed.keys.length === 0) return []; // as nearly always, however many items there are
  // Some are done to a thing in one of several ways.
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
 * What costs money, gives something away or can't be undone goes out once, whichever page sends it: the same request by the
 * same account shares the answer of the one that is on its way. One on other terms, such as a higher bid, waits for it.
 * What has been done by then, or may have been, goes again only if the user wants that.
 */
export function preventDuplicates(user: typeof screen): Interceptor {
  screen = user;
  unconfirmed = new UnconfirmedRequests();
  inFlight.clear();
  let question: { readonly targets: Set<string>; readonly answer: Promise<boolean> } | undefined;

  /** One question for all that are sent together. */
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
        // The answer to several says of none how it stands.
        const isSure =
          before.every((order) => order.keys.length === 1) && !keys.some((key) => unconfirmed.has(key));
        requireOpenPage(own);
        if (!(await agrees(repeats, isSure))) {
          await markUnconfirmed(request.path, repeats); // who tries again is asked again
          throw new Cancelled();
        }
      }
      if (session !== sessionStarted.count) throw new Failure(notDoneText());
      const reply = await next(own);
      // It goes once more as soon as the user has agreed to what the answer asks.
      for (const key of keys) if (reply.code < 1 && int(reply.json.ty) >= 1) agreed.set(key, terms);
      return reply;
    };
    const reply = send().finally(() => inFlight.delete(order));
    const order: InFlightRequest = { keys, terms, onlyCode1: request.onlyCode1, pages, reply };
    inFlight.add(order);
    return order.reply;
  };
}

/** The device knows of an order before the server does: if the app is killed meanwhile, the next run asks about it. */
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

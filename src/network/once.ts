import { utf8ToBytes } from '@noble/hashes/utils.js';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { Failure, Interrupted, Unanswered } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { pause } from '#/base/pause';
import { int, text } from '#/base/record';
import { t } from '#/base/texts';
import { sessionBegun } from '#/base/topics';
import { toBase64 } from '#/platform/base64';
import { namesOf } from '#/state/orders';
import { currentAccount } from '#/storage';
import { Doubts } from '#/storage/doubts';
import type { ProtectionScreen } from './protection';
import { type ApiRequest, needPage, notDone, type Reply, type Step } from './request';

/** What is on its way, also from a page that was left. */
interface Order {
  readonly keys: readonly string[];
  /** How much, to whom, by which way: what it says beside its things. */
  readonly terms: string;
  readonly onlyOne?: boolean;
  readonly pages: Pages;
  readonly reply: Promise<Reply>;
}

/** The pages that share an order. As long as one of them is open, the server may want something of its user first. */
class Pages {
  private readonly open = new Set<AbortSignal | undefined>();
  private readonly end = new AbortController();
  readonly left = this.end.signal;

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

const underWay = new Set<Order>();
let doubts = new Doubts();
/** The user wants these again, and has just said so: on any terms but these, to which the server has asked something. */
const agreed = new Map<string, string>();

const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);
const isField = (key: string, name: string): boolean => key === name || key.startsWith(`${name}[`);

/** What most requests name: the ids or domains of what they change. */
const USUAL = ['id', 'idlb', 'ym', 'ymlb'];

/** The ids or domains that a request changes; one without a name for what the account has once. */
export function thingsOf({ fields, once }: Pick<ApiRequest, 'fields' | 'once'>): readonly string[] {
  const named = (name: string) =>
    Object.entries(fields)
      .filter(([key]) => isField(key, name))
      // One of a row is one thing: its transfer code may have a comma.
      .flatMap(([key, value]) => (key === name && typeof value === 'string' ? value.split(/[,\n]/) : value));
  if (!once) return USUAL.flatMap(named).map(nameOf);
  const [first = [''], ...others] = once.map(named);
  return first.map((value) => [value, ...others.flat()].map(nameOf).join('|'));
}

const termsOf = ({ fields, once = [] }: ApiRequest): string =>
  JSON.stringify(Object.entries(fields).filter(([key]) => !once.some((name) => isField(key, name))));

/** They lie on the device, where nobody should read in them who has ordered what. */
async function keysOf(path: string, things: readonly string[]): Promise<readonly string[]> {
  const [account, { sha256 }] = await Promise.all([
    currentAccount.uid(),
    import('@noble/hashes/sha2.js'),
    doubts.read(),
  ]);
  const digest = (part: string) => sha256(utf8ToBytes([account, path, part].join(' ')));
  const keyOf = (part: string) => toBase64(digest(part).subarray(0, 12));
  return things.map((thing) => thing.split('|').map(keyOf).join('|'));
}

/** Remembers what may have been done: the next order for it asks first. */
export async function noteUnsure(path: string, things: readonly string[]): Promise<void> {
  doubts.add(await keysOf(path, things));
}

/** These are done. A refusal says nothing of an earlier order without an answer: that may be why there is no money left. */
export async function noteDone(path: string, things: readonly string[]): Promise<void> {
  doubts.settle(await keysOf(path, things));
}

/** Whether it may have been done already, or is about to be. */
export async function isUnsure(path: string, thing: string): Promise<boolean> {
  const [key] = await keysOf(path, [nameOf(thing)]);
  return doubts.has(key!) || [...underWay].some(({ keys }) => keys.includes(key!));
}

/** Whoever has found out what became of it needn't ask the user. */
export const noteKnown = (path: string, thing: string): Promise<void> => noteDone(path, [nameOf(thing)]);

let screen: Pick<ProtectionScreen, 'ask'>;

/** Nothing when the user leaves the question. */
function askAgain(things: readonly string[], isDone: boolean, cancel: string): Promise<boolean | undefined> {
  const doubt = isDone
    ? t('上次操作已经成功。确定要重新提交吗？')
    : t('上次操作的结果未知，可能已经成功。确定要重新提交吗？');
  const domains = things.map(nameOf).filter(isDomainName).map(toDisplayDomain).join('、');
  return screen.ask(domains ? `${domains}<br>${doubt}` : doubt, { ok: t('确定'), cancel });
}

/**
 * One question for all items of a batch that may have been done already; a yes holds `until` the batch ends. Answers those
 * that the user doesn't want done again, or nothing when none of the batch is to go.
 */
export async function declined<Item>(
  path: string,
  items: readonly Item[],
  until: AbortSignal,
): Promise<readonly Item[] | undefined> {
  await doubts.read();
  if (doubts.keys.length === 0) return []; // as nearly always, however many items there are
  // Some are done to a thing in one of several ways.
  const ways = new Map<string, string[]>();
  for (const key of doubts.keys) {
    const [name = ''] = key.split('|');
    const others = ways.get(name);
    if (others) others.push(key);
    else ways.set(name, [key]);
  }
  const keys = new Map<Item, readonly string[]>();
  for (const item of items) {
    const own = (await keysOf(path, namesOf(item))).flatMap((name) => ways.get(name) ?? []);
    if (own.length > 0) keys.set(item, own);
  }
  const doubted = [...keys.keys()];
  if (doubted.length === 0) return [];
  const areOthers = doubted.length < items.length;
  const names = [...new Set(doubted.flatMap(namesOf))];
  const answer = await askAgain(names, false, areOthers ? t('跳过') : t('取消'));
  if (!answer) return answer === false ? doubted : undefined;
  const again = [...keys.values()].flat();
  for (const key of again) agreed.set(key, '');
  until.addEventListener('abort', () => again.forEach((key) => agreed.delete(key)));
  return [];
}

/**
 * What costs money, gives something away or can't be undone goes out once, whichever page sends it: the same request by the
 * same account shares the answer of the one that is on its way. One on other terms, such as a higher bid, waits for it.
 * What has been done by then, or may have been, goes again only if the user wants that.
 */
export function orderOnce(user: typeof screen): Step {
  screen = user;
  doubts = new Doubts();
  underWay.clear();
  let question: { readonly things: Set<string>; readonly answer: Promise<boolean> } | undefined;

  /** One question for all that are sent together. */
  function agrees(doubted: readonly string[], isDone: boolean): Promise<boolean> {
    const things = question?.things ?? new Set<string>();
    for (const thing of doubted) things.add(thing);
    const ask = async () => {
      question = undefined;
      return (await askAgain([...things], isDone, t('取消'))) === true;
    };
    question ??= { things, answer: pause(0).then(ask) };
    return question.answer;
  }

  return async (request, next) => {
    if (!request.once) return next(request);
    const session = sessionBegun.count;
    const things = thingsOf(request);
    const keys = await keysOf(request.path, things);
    const terms = termsOf(request);
    const before = [...underWay].filter((order) => order.keys.some((key) => keys.includes(key)));
    const same = before.find(
      (order) => order.terms === terms && new Set([...order.keys, ...keys]).size === order.keys.length,
    );
    if (same && same.keys.length === keys.length) {
      same.pages.add(request.signal);
      return same.reply;
    }

    const pages = new Pages();
    pages.add(request.signal);
    const own = { ...request, signal: pages.left };
    const send = async (): Promise<Reply> => {
      const done = await Promise.all(before.map(hasSucceeded));
      const isDone = (key: string) => before.some((order, at) => done[at] && order.keys.includes(key));
      const isDoubted = (key: string) =>
        isDone(key) || (doubts.has(key) && (agreed.get(key) ?? terms) === terms);
      const doubted = things.filter((_, i) => isDoubted(keys[i]!));
      for (const key of keys) agreed.delete(key);
      if (doubted.length > 0) {
        // The answer to several says of none how it stands.
        const isSure =
          before.every((order) => order.keys.length === 1) && !keys.some((key) => doubts.has(key));
        needPage(own);
        if (!(await agrees(doubted, isSure))) {
          await noteUnsure(request.path, doubted); // who tries again is asked again
          throw new Interrupted();
        }
      }
      if (session !== sessionBegun.count) throw new Failure(notDone());
      const reply = await next(own);
      // It goes once more as soon as the user has agreed to what the answer asks.
      for (const key of keys) if (reply.code < 1 && int(reply.json.ty) >= 1) agreed.set(key, terms);
      return reply;
    };
    const reply = send().finally(() => underWay.delete(order));
    const order: Order = { keys, terms, onlyOne: request.onlyOne, pages, reply };
    underWay.add(order);
    return order.reply;
  };
}

/** The device knows of an order before the server does: if the app is killed meanwhile, the next run asks about it. */
export const noteSent: Step = async (request, next) => {
  if (!request.once) return next(request);
  const session = sessionBegun.count;
  const keys = await keysOf(request.path, thingsOf(request));
  await doubts.begin(keys);
  const reply = session === sessionBegun.count ? next(request) : Promise.reject(new Failure(notDone()));
  const failure = await reply.then(
    (answer) => answer.failure,
    (error: unknown) => error,
  );
  doubts.end(keys, failure instanceof Unanswered);
  return reply;
};

const hasSucceeded = ({ reply, onlyOne }: Order): Promise<boolean> =>
  reply.then(
    ({ code }) => (onlyOne ? code === 1 : code >= 1),
    () => false,
  );

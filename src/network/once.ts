import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { Interrupted, Unanswered } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { pause } from '#/base/pause';
import { text } from '#/base/record';
import { t } from '#/base/texts';
import { currentAccount } from '#/storage';
import type { ProtectionScreen } from './protection';
import type { ApiRequest, Reply, Step } from './request';

/** What is on its way, also from a page that was left. */
interface Order {
  readonly keys: readonly string[];
  readonly reply: Promise<Reply>;
}

const underWay = new Set<Order>();
/** No answer has come for these: the server may have done them. */
const unsure = new Set<string>();

const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);

/** What most requests name: the ids or domains of what they change. */
const USUAL = ['id', 'idlb', 'ym', 'ymlb'];

/** The ids or domains that a request changes; one without a name for what the account has once. */
export function thingsOf({ fields, once }: Pick<ApiRequest, 'fields' | 'once'>): readonly string[] {
  const named = (name: string) =>
    Object.entries(fields)
      .filter(([key]) => key === name || key.startsWith(`${name}[`))
      .flatMap(([, value]) => (typeof value === 'string' ? value.split(/[,\n]/) : value));
  if (!once) return USUAL.flatMap(named).map(nameOf);
  const [first = [''], ...others] = once.map(named);
  return first.map((value) => [value, ...others.flat()].map(nameOf).join('|'));
}

async function keysOf(path: string, things: readonly string[]): Promise<readonly string[]> {
  const account = await currentAccount.uid();
  return things.map((thing) => [account, path, thing].join(' '));
}

/** Remembers what may have been done: the next order for it asks first. */
export async function noteUnsure(path: string, things: readonly string[]): Promise<void> {
  for (const key of await keysOf(path, things)) unsure.add(key);
}

/** Whether it may have been done already, or is about to be. */
export async function isUnsure(path: string, thing: string): Promise<boolean> {
  const [key] = await keysOf(path, [nameOf(thing)]);
  return unsure.has(key!) || [...underWay].some(({ keys }) => keys.includes(key!));
}

/**
 * What costs money, gives something away or can't be undone goes out once, whichever page sends it: another request for
 * the same, by the same account, shares the answer of the one that is on its way. Where nobody knows whether it was done,
 * the user decides.
 */
export function orderOnce(screen: Pick<ProtectionScreen, 'ask'>): Step {
  let question: { readonly things: Set<string>; readonly answer: Promise<boolean> } | undefined;

  /** One question for all that are sent together. */
  function agrees(doubted: readonly string[]): Promise<boolean> {
    const things = question?.things ?? new Set<string>();
    for (const thing of doubted) things.add(thing);
    question ??= { things, answer: pause(0).then(() => askAbout([...things])) };
    return question.answer;
  }

  async function askAbout(things: readonly string[]): Promise<boolean> {
    question = undefined;
    const domains = things.map(nameOf).filter(isDomainName).map(toDisplayDomain).join('、');
    const doubt = t('上次操作的结果未知，可能已经成功。确定要重新提交吗？');
    const answers = { ok: t('确定'), cancel: t('取消') };
    return (await screen.ask(domains ? `${domains}<br>${doubt}` : doubt, answers)) === true;
  }

  return async (request, next) => {
    if (!request.once) return next(request);
    const things = thingsOf(request);
    const keys = await keysOf(request.path, things);
    const before = [...underWay].filter((order) => order.keys.some((key) => keys.includes(key)));
    const same = before.find((order) => new Set([...order.keys, ...keys]).size === order.keys.length);
    if (same && same.keys.length === keys.length) return same.reply;

    const send = async (): Promise<Reply> => {
      const mayBeDone = await Promise.all(before.map(hasSucceeded));
      const doubted = things.filter((_, i) => {
        const isDone = before.some((order, at) => mayBeDone[at] && order.keys.includes(keys[i]!));
        return isDone || unsure.has(keys[i]!);
      });
      const isLeft = request.signal?.aborted;
      if (doubted.length > 0 && (isLeft || !(await agrees(doubted)))) throw new Interrupted();
      try {
        const reply = await next(request);
        if (reply.failure) throw reply.failure;
        for (const key of keys) unsure.delete(key);
        return reply;
      } catch (error) {
        if (error instanceof Unanswered) for (const key of keys) unsure.add(key);
        throw error;
      }
    };
    const order: Order = { keys, reply: send().finally(() => underWay.delete(order)) };
    underWay.add(order);
    return order.reply;
  };
}

const hasSucceeded = ({ reply }: Order): Promise<boolean> =>
  reply.then(
    ({ code }) => code >= 1,
    () => false,
  );

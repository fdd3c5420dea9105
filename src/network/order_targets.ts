import { utf8ToBytes } from '@noble/hashes/utils.js';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { NoResponse } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { text } from '#/base/record';
import { toBase64 } from '#/platform/base64';
import { currentAccount } from '#/storage';
import type { OrderResult } from '#/storage/order_journal';
import { type ApiRequest, isOrder, type Order, type Reply } from './request';

// Finds out what an order is about. This file uses these words:
//
// - Target: one of the ordered items, such as the domain "a.com". The `idempotencyKey` of a call names the request
//   fields with the targets. For `renewDomains` this is `['ym']`, the field with the domains.
// - Key: a hash of the account, the path, the `operation` and one target. Two orders with the same key are for the same
//   item, even if their other fields differ, such as the price.

/** Returns the id or the domain with which a target or a line begins, in the spelling for comparisons. */
export const nameOf = (value: unknown): string => toCompareKey(text(value).split('|')[0]!);
const isField = (key: string, name: string): boolean => key === name || key.startsWith(`${name}[`);

/**
 * The request fields that usually contain the ids or domains of the changed items. `jxid` is the id of a DNS record.
 */
const USUAL = ['id', 'idlb', 'ym', 'ymlb', 'jxid'];
/**
 * The fields that can contain several items, separated by commas or line breaks. `zjt` contains the hosts of a DNS record.
 * All other fields contain a single text, such as the name of a company, in which these characters have no meaning.
 */
const LISTS = [...USUAL, 'zjt'];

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
  const named = (name: string) => {
    const values = Object.entries(request.fields).filter(([key]) => isField(key, name));
    if (!LISTS.includes(name)) return values.map(([, value]) => toCompareKey(text(value)));
    return (
      values
        // Indexed fields (`ym[0]`) aren't split: a transfer code may contain a comma.
        .flatMap(([key, value]) => (key === name && typeof value === 'string' ? value.split(/[,\n]/) : value))
        .map(nameOf)
    );
  };
  if (!isOrder(request)) return USUAL.flatMap(named);
  const [first = [''], ...others] = request.idempotencyKey.map(named);
  return first.map((value) => [value, ...others.flat()].join('|'));
}

/** The parts of a request that say what it does with its targets. */
export type OrderKind = Pick<ApiRequest, 'path' | 'operation'>;

/**
 * Returns the key of each target. The device stores these keys. They are hashes, so that the stored file doesn't show
 * what the user has bought.
 */
export async function keysOf(
  { path, operation }: OrderKind,
  targets: readonly string[],
): Promise<readonly string[]> {
  const [account, { sha256 }] = await Promise.all([currentAccount.uid(), import('@noble/hashes/sha2.js')]);
  const hashOf = (target: string) => sha256(utf8ToBytes([account, path, operation, target].join(' ')));
  return targets.map((target) => toBase64(hashOf(target).subarray(0, 12)));
}

/** Returns the result of each target of an order, according to the reply. */
export function resultsOf(request: Order, reply: Reply): readonly OrderResult[] {
  const { failure } = reply;
  if (!failure && request.resultsOf) return request.resultsOf(reply);
  const all = failure instanceof NoResponse ? 'unknown' : failure || reply.code < 1 ? 'refused' : 'done';
  return targetsOf(request).map(() => all);
}

/** How many domains a message names. A longer list would push the question or its buttons off the screen. */
const MAX_NAMES = 5;

/** Returns the domains among these targets as a text. The text is empty if there are none. */
export function domainsIn(targets: readonly string[]): string {
  const domains = [...new Set(targets.map(nameOf).filter(isDomainName).map(toDisplayDomain))];
  const count = domains.length > MAX_NAMES ? t('等{count}个域名', { count: domains.length }) : '';
  return domains.slice(0, MAX_NAMES).join('、') + count;
}

/** Returns the domains that a request concerns, as a text. */
export const domainsOf = (request: ApiRequest): string =>
  domainsIn(targetsOf({ ...request, idempotencyKey: undefined }));

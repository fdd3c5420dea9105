import { Failure, ignoreFailure } from '#/base/failure';
import { t } from '#/base/i18n';
import { isAtLeast, parseAmount } from '#/base/money';
import { firstOf, type Infer, isList, record, text } from '#/base/record';
import type { LoadOptions } from '#/state/loadable';
import { call, indexedFields } from '../call';
import { asksToConfirm, rowsOf, ServerAnswer } from '../replies';

/** A listing that the user can buy for the price `qian`. */
export const ListingToBuy = record({
  id: text,
  ym: text,
  zcs: text,
  qian: text,
  qiang: text,
  uid: text,
  gxsj: text,
  dqsj: text,
  yin: text,
  yinuid: text,
  ssid: text,
  shx_yin: text,
  xianzhi: text,
  /** Not empty if the domain is at a registrar in mainland China. */
  gnzcstx: text,
  /** The address of the seller's shop. */
  dpurl: text,
});
export type ListingToBuy = Infer<typeof ListingToBuy>;

/** The maximum number of items in one request. */
const FIFTY = 50;

/** Calls `ask` for groups of up to 50 items, one group after another. Resolves to the rows of all groups. */
export async function inFifties<Item, Row>(
  items: readonly Item[],
  ask: (group: readonly Item[]) => Promise<readonly Row[]>,
): Promise<readonly Row[]> {
  const rows: Row[] = [];
  for (let at = 0; at < items.length; at += FIFTY) rows.push(...(await ask(items.slice(at, at + FIFTY))));
  return rows;
}

/** Finds listings by their ids or by their domains. Returns undefined if the reply contains no list. */
export const getListingsToBuy = call('ykj/get_buyinfo', {
  fields: (values: readonly string[], key: 'id' | 'ym') => indexedFields(key, values),
  reply: (json) => (isList(json.data) ? rowsOf(ListingToBuy)(json) : undefined),
});

/**
 * Returns the listings that are still on sale. `values` can contain any number of ids or domains. A reply without a list
 * means that none of its listings is on sale. If `needsList` is true, such a reply is a failure instead.
 */
export const loadListingsToBuy = (
  values: readonly string[],
  key: 'id' | 'ym',
  options: LoadOptions,
  needsList = false,
): Promise<readonly ListingToBuy[]> =>
  inFifties(values, async (group) => {
    const found = await getListingsToBuy.with(options)(group, key);
    if (!found && needsList) throw new Failure(t('加载失败'));
    return found ?? [];
  });

/**
 * Buys a listing for the price `jg`. If the server asks the user to confirm, its reply contains a number `ty`. The app
 * then sends the request again, with this number as `tongyi`.
 */
export const buyListing = call('ykj/buy', {
  idempotencyKey: ['id'],
  quiet: true,
  returnRefusal: true,
  fields: (id: string, jg: string, tongyi?: number) => ({ id, jg, tongyi }),
  reply: ServerAnswer.parse,
});

/** Whether the text is the price of a listing. A listing never costs 0, so 0 means that the price is missing. */
const isListingPrice = (qian = ''): boolean => isAtLeast(parseAmount(qian), 0.01);

/**
 * Completes the reply to `buyListing`. If the server asks the user to confirm but sends no price, this function loads
 * the current price.
 *
 * If the current price can't be loaded, the user isn't asked, because they can't agree to an unknown price.
 */
export async function withPrice(answer: ServerAnswer, id: string): Promise<ServerAnswer> {
  if (answer.code >= 1 || !asksToConfirm(answer) || isListingPrice(answer.qian)) return answer;
  const found = await ignoreFailure(getListingsToBuy.with({ quiet: true, canRetry: true })([id], 'id'));
  const qian = found?.find((listing) => listing.id === id)?.qian;
  return isListingPrice(qian)
    ? { ...answer, qian: qian! }
    : { ...answer, ty: '', msg: `${answer.msg} ${t('暂未获取到价格，请稍后再试！')}` };
}

/**
 * A listing of the seller `mjid` with the price `jg`, for which the user can make an offer. `last_qian` is the user's
 * last offer.
 */
export const ListingForOffer = record({
  id: text,
  ym: text,
  ymidn: text,
  mjid: text,
  jg: text,
  dqsj: text,
  last_qian: text,
  /** The user's message for the seller. `qianlb` is the amount of the offer. */
  bz: firstOf(text, 'bz', 'sm'),
  qianlb: text,
});
export type ListingForOffer = Infer<typeof ListingForOffer>;

/** Accepts up to 50 lines. Each line has a domain, and optionally an offer and a message for the seller. */
export const getListingsForOffers = call('ykj/pl_kj', {
  fields: (lines: readonly string[]) => ({ gjz_cha: lines.join('\n'), gmfs: '2', psize: lines.length }),
  reply: rowsOf(ListingForOffer),
});

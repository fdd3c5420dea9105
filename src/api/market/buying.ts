import { Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { firstOf, type Infer, isList, record, text } from '#/base/record';
import type { LoadOptions } from '#/state/loadable';
import { call, indexedFields } from '../call';
import { rowsOf, ServerAnswer } from '../replies';

/** A listing that the user is about to buy for `qian`. */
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
  gnzcstx: text,
  /** Opens the seller's shop. */
  dpurl: text,
});
export type ListingToBuy = Infer<typeof ListingToBuy>;

/** The most that these calls take at once. */
const FIFTY = 50;

/** Asks about many things one group after another. */
export async function inFifties<Item, Row>(
  items: readonly Item[],
  ask: (group: readonly Item[]) => Promise<readonly Row[]>,
): Promise<readonly Row[]> {
  const rows: Row[] = [];
  for (let at = 0; at < items.length; at += FIFTY) rows.push(...(await ask(items.slice(at, at + FIFTY))));
  return rows;
}

/** By their ids, or by their domains. Without a list the answer says nothing of them. */
export const getListingsToBuy = call('ykj/get_buyinfo', {
  fields: (values: readonly string[], key: 'id' | 'ym') => indexedFields(key, values),
  reply: (json) => (isList(json.data) ? rowsOf(ListingToBuy)(json) : undefined),
});

/** What is still on sale of them, however many they are. */
export const loadListingsToBuy = (
  values: readonly string[],
  key: 'id' | 'ym',
  options: LoadOptions,
): Promise<readonly ListingToBuy[]> =>
  inFifties(values, async (group) => {
    const found = await getListingsToBuy.with(options)(group, key);
    if (!found) throw new Failure(t('加载失败'));
    return found;
  });

/** Buys a listing for `jg`; `tongyi` agrees to what an earlier answer has asked. */
export const buyListing = call('ykj/buy', {
  idempotencyKey: ['id'],
  quiet: true,
  returnRefusal: true,
  fields: (id: string, jg: string, tongyi?: number) => ({ id, jg, tongyi }),
  reply: ServerAnswer.parse,
});

/** A listing at the price `jg` for which the user can make an offer, and the last one. */
export const ListingForOffer = record({
  id: text,
  ym: text,
  ymidn: text,
  mjid: text,
  jg: text,
  dqsj: text,
  last_qian: text,
  /** What the user says with the offer `qianlb`. */
  bz: firstOf(text, 'bz', 'sm'),
  qianlb: text,
});
export type ListingForOffer = Infer<typeof ListingForOffer>;

/** Takes up to 50 lines: a domain each, then maybe an offer and a remark. */
export const getListingsForOffers = call('ykj/pl_kj', {
  fields: (lines: readonly string[]) => ({ gjz_cha: lines.join('\n'), gmfs: '2', psize: lines.length }),
  reply: rowsOf(ListingForOffer),
});

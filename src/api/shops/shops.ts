import { type Infer, int, list, orEmpty, record, text, texts } from '#/base/record';
import { call } from '../call';
import { answerWith, dataOrEmpty } from '../replies';
import { HiddenFacts } from './seller_credit';

/** A seller's shop: name `dpmc`, logo `dplogo`, notice `dpgg`. `qq` is the seller's QQ number. */
export const Shop = record({
  dpmc: text,
  dplogo: text,
  sj: text,
  qq: text,
  dpgg: text,
  /** The seller's credit rating, and the pictures that show it. */
  m_xinyong: text,
  xyimg: texts,
  /** How long the shop has been open, as text. */
  kztxt: text,
  /** 1 if the user follows the shop. */
  sc: int,
  /** The default sort order of the listings. */
  px: text,
  dpycsz: orEmpty(HiddenFacts),
  /** The id to show if the seller's account id is hidden. */
  mjid_yin: text,
  /** The type of the seller. 2: a company. */
  lx: int,
});
export type Shop = Infer<typeof Shop>;

/** A listing that the shop recommends. */
export const RecommendedListing = record({ id: text, ym: text, qian: text });

export const ShopAnswer = answerWith(Shop, { tj: list(RecommendedListing) });

export const getShop = call('ykj/get_dpinfo', {
  quiet: true,
  fields: (dpid: string) => ({ dpid }),
  reply: ShopAnswer.parse,
});

export const collectShop = call('ykj/dianpu_sc', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id, _: Date.now() }),
});

export const uncollectShop = call('ykj/dianpu_qxsc', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id, _: Date.now() }),
});

// --- Ranking ---

/** A shop in a ranking. `uid` is the seller, `total` the value that the ranking is sorted by. */
export const RankedShop = record({
  uid: text,
  total: text,
  /** The id of the shop, which the ranking shows. */
  ssid: text,
  shx_yin: int,
  dpmc: text,
  dplogo: text,
  dpgg: text,
  csjl: text,
  dpycsz: orEmpty(HiddenFacts),
  mjid_yin: int,
});
export type RankedShop = Infer<typeof RankedShop>;

/** The best shops of the month `date`, by number of sales (`xsl`) and by turnover (`xse`). */
export const ShopRankings = record({
  xsl: list(RankedShop),
  xse: list(RankedShop),
  date: text,
});

export const getShopRankings = call('ykj/dpph?fs=app', { reply: dataOrEmpty(ShopRankings) });

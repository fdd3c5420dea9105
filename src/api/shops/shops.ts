import { type Infer, int, list, orEmpty, record, text, texts } from '#/base/record';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';
import { HiddenFacts } from './seller_credit';

/** A seller's shop: its name `dpmc`, its picture and its notice `dpgg`. */
export const Shop = record({
  dpmc: text,
  dplogo: text,
  sj: text,
  qq: text,
  dpgg: text,
  /** How far the seller can be trusted, and pictures for it. */
  m_xinyong: text,
  xyimg: texts,
  /** For how many days it has been open, in words. */
  kztxt: text,
  /** 1 when the user follows it. */
  sc: int,
  /** In which order it shows its domains at first. */
  px: text,
  dpycsz: orEmpty(HiddenFacts),
  /** The id of a seller who is hidden. */
  mjid_yin: text,
  /** 2 for a company. */
  lx: int,
});
export type Shop = Infer<typeof Shop>;

/** A domain that the shop recommends. */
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

/** The shop of the account `uid`, with what it is ranked by: `total`. */
export const RankedShop = record({
  uid: text,
  total: text,
  /** The id that is shown. */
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

/** The best shops of the month `date`, by the number and by the amount of their sales. */
export const ShopRankings = record({
  xsl: list(RankedShop),
  xse: list(RankedShop),
  date: text,
});

export const getShopRankings = call('ykj/dpph?fs=app', { reply: dataOf(ShopRankings) });

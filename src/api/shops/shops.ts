import { always, int, list, type Of, record, text, texts } from '#/base/record';
import { call } from '../call';
import { dataOf, resp } from '../replies';
import { Dpycsz } from './seller_credit';

/** A seller's shop: its name `dpmc`, its picture and its notice `dpgg`. */
export const OneShopInfoData = record({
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
  dpycsz: always(Dpycsz),
  /** The id of a seller who is hidden. */
  mjid_yin: text,
  /** 2 for a company. */
  lx: int,
});
export type OneShopInfoData = Of<typeof OneShopInfoData>;

/** A domain that the shop recommends. */
export const OneRecommend = record({ id: text, ym: text, qian: text });
export type OneRecommend = Of<typeof OneRecommend>;

export const RespOneShopInfo = resp(OneShopInfoData, { tj: list(OneRecommend) });
export type RespOneShopInfo = Of<typeof RespOneShopInfo>;

export const getShopInfo = call('ykj/get_dpinfo', {
  quiet: true,
  fields: (dpid: string) => ({ dpid }),
  reply: RespOneShopInfo.of,
});

export const addCollectShop = call('ykj/dianpu_sc', {
  fields: (id: string) => ({ id, _: Date.now() }),
});

export const cancelCollectShop = call('ykj/dianpu_qxsc', {
  fields: (id: string) => ({ id, _: Date.now() }),
});

// --- Ranking ---

/** The shop of the account `uid`, with what it is ranked by: `total`. */
export const OnePriceShopData = record({
  uid: text,
  total: text,
  /** The id that is shown. */
  ssid: text,
  shx_yin: int,
  dpmc: text,
  dplogo: text,
  dpgg: text,
  csjl: text,
  dpycsz: always(Dpycsz),
  mjid_yin: int,
});
export type OnePriceShopData = Of<typeof OnePriceShopData>;

/** The best shops of the month `date`, by the number and by the amount of their sales. */
export const OnePriceRankingData = record({
  xsl: list(OnePriceShopData),
  xse: list(OnePriceShopData),
  date: text,
});
export type OnePriceRankingData = Of<typeof OnePriceRankingData>;

export const getOnePriceRankingList = call('ykj/dpph?fs=app', { reply: dataOf(OnePriceRankingData) });

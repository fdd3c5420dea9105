import { isHiddenName } from '#/base/domain_names';
import { isAtLeast, parseAmount } from '#/base/money';
import { decimal, type Infer, int, record, text, texts } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/**
 * The user's offer for a listing. `qian` is the offered amount, and `mj_yxqian` the lowest price that the seller would
 * accept.
 */
export const OwnOffer = record({
  /** "0": the seller hasn't accepted or refused the offer yet. "1": the offer has ended. */
  zt: text,
  /** How the offer ended, in words. `jyzt` is the code: "6" means that the seller refused the offer. */
  jyzt_txt: text,
  jyzt: text,
  mj_yxqian: text,
  qian: text,
});
export type OwnOffer = Infer<typeof OwnOffer>;

/** The user's offer, as the listing contains it. If `code` isn't 1, the user has made no offer. */
export const OwnOfferAnswer = record({ code: int, msg: text, data: OwnOffer });

/** The data for the page of a listing. */
export const ListingDetail = record({
  /** The id under which other users see the seller. `uid` is the id of the seller's account. */
  mjid: text,
  uid: text,
  /** A description of the domain. `jj_icon2` contains the names of the domain's badges. */
  jj: text,
  jj_icon2: texts,
  fwqsj: text,
  /** The seller's description of the domain. */
  ms: text,
  cssj: text,
  sysj: text,
  /** When the domain was registered. `dqsj` is when the domain expires, and `zcs` is its registrar. */
  zcsj: text,
  dqsj: text,
  zcs: text,
  /** The price, or "保密" if the price is secret. */
  qian: text,
  /** 1 if the user follows the listing. */
  gz: int,
  /** The domain name. Contains "*" if the name is hidden. */
  ym: text,
  /** "0" while the domain is on sale. `zttxt` is the state in words. */
  zt: text,
  zttxt: text,
  /** When the seller won the domain in an auction. `dbsjsm` is the label for this date. */
  dbsj: text,
  dbsjsm: text,
  tuihb: text,
  /** The address of a web page that creates a poster for the listing. */
  tuihb2: text,
  /** How often the listing was viewed. */
  rq: int,
  kanjia: OwnOfferAnswer,
  /** The part of an offer that is frozen as a deposit. 0.1 means 10 %. */
  ykjkj_dongbl: decimal,
  /**
   * The lowest possible offer, in percent of the price. 100 means that the seller accepts no offers.
   *
   * `kjzuidj` is a price in yuan. The seller accepts offers only for listings that cost at least this much.
   */
  kjbl: decimal,
  kjzuidj: text,
  /** "1" if the seller accepts no offers. */
  tjkj: text,
  /** Whether the price is guaranteed: see `isPriceGuaranteed`. */
  dx_fs: text,
  /** When the domain was sold. */
  mj_sj: text,
  /** The address of the seller's shop. */
  dpurl: text,
  id: text,
});
export type ListingDetail = Infer<typeof ListingDetail>;
type Offered = Pick<ListingDetail, 'kanjia'>;

/** A missing `zt` also means that the domain is on sale, because the server can leave it out. */
export const isOnSale = ({ zt }: Pick<ListingDetail, 'zt'>): boolean => int(zt) === 0;

export const ownOffer = ({ kanjia }: Offered): OwnOffer | null => (kanjia?.code === 1 ? kanjia.data : null);
/** Whether the user's offer waits for the seller's reply. */
export const isOfferOpen = (details: Offered): boolean => ownOffer(details)?.zt === '0';
const isOfferClosed = (details: Offered): boolean => ownOffer(details)?.zt === '1';
export const isOfferRefused = (details: Offered): boolean =>
  isOfferClosed(details) && ownOffer(details)?.jyzt === '6';
export const hasExpectedPrice = (details: Offered): boolean =>
  isAtLeast(parseAmount(ownOffer(details)?.mj_yxqian ?? ''), 1);
export const offeredAmount = ({ kanjia }: Offered): string => kanjia?.data?.qian ?? '';
export const expectedPrice = ({ kanjia }: Offered): string => kanjia?.data?.mj_yxqian ?? '';

/**
 * Whether the seller accepts offers. The rules differ from `takesOffers` in "listings.ts": the price must be above 20,
 * and a guarantee that is renewed automatically doesn't prevent offers.
 */
const takesOffers = ({
  kjbl,
  qian,
  tjkj,
  dx_fs,
}: Pick<ListingDetail, 'kjbl' | 'qian' | 'tjkj' | 'dx_fs'>): boolean =>
  kjbl !== 100 && isAtLeast(parseAmount(qian), 20.01) && tjkj !== '1' && dx_fs !== '2';
export const canMakeOffer = (details: ListingDetail): boolean => details.zt === '0' && takesOffers(details);

/** Whether the user can ask a broker of the registrar to negotiate a better price. */
export const canAskBroker = (details: Pick<ListingDetail, 'qian' | 'ym'>): boolean =>
  isAtLeast(parseAmount(details.qian), 10_000) && !isHiddenName(details.ym);

export const getListingDetail = call('ykj/get_xq', {
  fields: (id: string) => ({ id, fs: 'app' }),
  reply: dataOf(ListingDetail),
});

/**
 * The checks that the server can run for the domain. `beian_hmd`: is it on the blacklist for website filings? `qiang`:
 * is it blocked in mainland China? `qqjc` and `weixin`: is it blocked in QQ or WeChat? The result is a text.
 */
export type DomainCheck = 'beian_hmd' | 'qiang' | 'qqjc' | 'weixin';

export const checkListedDomain = call('ykj/cha', {
  canRetry: true,
  loading: '',
  fields: (check: DomainCheck, id: string) => ({ do: check, fs: 'app', id }),
});

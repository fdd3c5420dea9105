import { isHiddenName } from '#/base/domain_names';
import { parseAmount } from '#/base/money';
import { decimal, type Infer, int, record, text, texts } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/** What the user has offered, `qian`, and the least that the seller would take. */
export const OwnOffer = record({
  /** "0" as long as it is open, then "1". */
  zt: text,
  /** How it ended, in words and as code: "6" refused. */
  jyzt_txt: text,
  jyzt: text,
  mj_yxqian: text,
  qian: text,
});
export type OwnOffer = Infer<typeof OwnOffer>;

/** The server's own answer about that offer: it counts with code 1. */
export const OwnOfferAnswer = record({ code: int, msg: text, data: OwnOffer });

/** A listing as its page shows it. */
export const ListingDetail = record({
  /** The id of the seller as others see it, and the account. */
  mjid: text,
  uid: text,
  /** What is known of the domain, in words; `jj_icon2` names pictures for it. */
  jj: text,
  jj_icon2: texts,
  fwqsj: text,
  /** What the seller says of it. */
  ms: text,
  cssj: text,
  sysj: text,
  /** When the domain was registered and expires, and its registrar. */
  zcsj: text,
  dqsj: text,
  zcs: text,
  /** The price, or "保密". */
  qian: text,
  /** 1 when the user follows it. */
  gz: int,
  /** With "*" when the name is hidden. */
  ym: text,
  /** "0" as long as it is on sale; and the same in words. */
  zt: text,
  zttxt: text,
  /** When the seller won it at an auction, and what to call that day. */
  dbsj: text,
  dbsjsm: text,
  tuihb: text,
  /** A page of the web that draws a poster of it. */
  tuihb2: text,
  /** How often it was looked at. */
  rq: int,
  kanjia: OwnOfferAnswer,
  /** What part of an offer is frozen as a deposit. */
  ykjkj_dongbl: decimal,
  /** The lowest offer in percent of the price, where 100 means none; and from which price on there can be any. */
  kjbl: decimal,
  kjzuidj: text,
  /** "1": there can be no offers. */
  tjkj: text,
  /** The price is guaranteed, see `isPriceGuaranteed`. */
  dx_fs: text,
  mj_sj: text,
  /** Opens the seller's shop. */
  dpurl: text,
  id: text,
});
export type ListingDetail = Infer<typeof ListingDetail>;
type Offered = Pick<ListingDetail, 'kanjia'>;

/** Only another number means that it isn't: the server may leave the state out. */
export const isOnSale = ({ zt }: Pick<ListingDetail, 'zt'>): boolean => int(zt) === 0;

export const ownOffer = ({ kanjia }: Offered): OwnOffer | null => (kanjia?.code === 1 ? kanjia.data : null);
/** The user's offer waits for the seller. */
export const isOfferOpen = (details: Offered): boolean => ownOffer(details)?.zt === '0';
/** It is closed. */
const isOfferClosed = (details: Offered): boolean => ownOffer(details)?.zt === '1';
export const isOfferRefused = (details: Offered): boolean =>
  isOfferClosed(details) && ownOffer(details)?.jyzt === '6';
export const hasExpectedPrice = (details: Offered): boolean =>
  parseAmount(ownOffer(details)?.mj_yxqian ?? '') >= 1;
export const offeredAmount = ({ kanjia }: Offered): string => kanjia?.data?.qian ?? '';
export const expectedPrice = ({ kanjia }: Offered): string => kanjia?.data?.mj_yxqian ?? '';

/** Unlike in the list, a price of just 20 is too low. */
const takesOffers = ({
  kjbl,
  qian,
  tjkj,
  dx_fs,
}: Pick<ListingDetail, 'kjbl' | 'qian' | 'tjkj' | 'dx_fs'>): boolean =>
  kjbl !== 100 && parseAmount(qian) > 20 && tjkj !== '1' && dx_fs !== '2';
export const canMakeOffer = (details: ListingDetail): boolean => details.zt === '0' && takesOffers(details);

/** A broker of the registrar can ask the seller for a better price. */
export const canAskBroker = (details: Pick<ListingDetail, 'qian' | 'ym'>): boolean =>
  parseAmount(details.qian) >= 10_000 && !isHiddenName(details.ym);

export const getListingDetail = call('ykj/get_xq', {
  fields: (id: string) => ({ id, fs: 'app' }),
  reply: dataOf(ListingDetail),
});

/** What the server can find out about the domain: it tells the result in words. */
export type DomainCheck = 'beian_hmd' | 'qiang' | 'qqjc' | 'weixin';

export const checkListedDomain = call('ykj/cha', {
  loading: '',
  fields: (check: DomainCheck, id: string) => ({ do: check, fs: 'app', id }),
});

import { amountOf } from '#/base/money';
import { decimal, int, type Of, record, text, texts } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/** What the user has offered, `qian`, and the least that the seller would take. */
export const KanjiaRealData = record({
  /** "0" as long as it is open, then "1". */
  zt: text,
  /** How it ended, in words and as code: "6" refused. */
  jyzt_txt: text,
  jyzt: text,
  mj_yxqian: text,
  qian: text,
});
export type KanjiaRealData = Of<typeof KanjiaRealData>;

/** The server's own answer about that offer: it counts with code 1. */
export const KanjiaData = record({ code: int, msg: text, data: KanjiaRealData });
export type KanjiaData = Of<typeof KanjiaData>;

/** A listing as its page shows it. */
export const OnePriceDetails = record({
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
  kanjia: KanjiaData,
  /** What part of an offer is frozen as a deposit. */
  ykjkj_dongbl: decimal,
  /** The lowest offer in percent of the price, where 100 means none; and from which price on there can be any. */
  kjbl: decimal,
  kjzuidj: text,
  /** "1": there can be no offers. */
  tjkj: text,
  /** The price is guaranteed, see `hasBaojia`. */
  dx_fs: text,
  mj_sj: text,
  /** Opens the seller's shop. */
  dpurl: text,
  id: text,
});
export type OnePriceDetails = Of<typeof OnePriceDetails>;
type Offered = Pick<OnePriceDetails, 'kanjia'>;

export const realData = ({ kanjia }: Offered): KanjiaRealData | null =>
  kanjia?.code === 1 ? kanjia.data : null;
/** The user's offer waits for the seller. */
export const isSendKanjia = (details: Offered): boolean => realData(details)?.zt === '0';
/** It is closed. */
export const kanjiZt = (details: Offered): boolean => realData(details)?.zt === '1';
export const isRefuseKanjia = (details: Offered): boolean =>
  kanjiZt(details) && realData(details)?.jyzt === '6';
export const hasKanjiaAmount = (details: Offered): boolean =>
  amountOf(realData(details)?.mj_yxqian ?? '') >= 1;
export const mybj = ({ kanjia }: Offered): string => kanjia?.data?.qian ?? '';
export const mjzdbj = ({ kanjia }: Offered): string => kanjia?.data?.mj_yxqian ?? '';

/** Unlike in the list, a price of just 20 is too low. */
export const canKan = ({
  kjbl,
  qian,
  tjkj,
  dx_fs,
}: Pick<OnePriceDetails, 'kjbl' | 'qian' | 'tjkj' | 'dx_fs'>): boolean =>
  kjbl !== 100 && amountOf(qian) > 20 && tjkj !== '1' && dx_fs !== '2';
export const canShowKanjia = (details: OnePriceDetails): boolean => details.zt === '0' && canKan(details);

export const isYin = ({ ym }: Pick<OnePriceDetails, 'ym'>): boolean => ym.includes('*');
/** A broker of the registrar can ask the seller for a better price. */
export const isCanWtyj = (details: Pick<OnePriceDetails, 'qian' | 'ym'>): boolean =>
  amountOf(details.qian) >= 10_000 && !isYin(details);

export const getOnePriceDetails = call('ykj/get_xq', {
  fields: (id: string) => ({ id, fs: 'app' }),
  reply: dataOf(OnePriceDetails),
});

/** What the server can find out about the domain: it tells the result in words. */
export type ReqOperate = 'beian_hmd' | 'qiang' | 'qqjc' | 'weixin';

export const detectOnePriceDomain = call('ykj/cha', {
  loading: '',
  fields: (check: ReqOperate, id: string) => ({ do: check, fs: 'app', id }),
});

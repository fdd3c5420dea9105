import { removeGrouping } from '#/base/money';
import { choicesByLabel, digits, type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, columnFields } from './call';
import { dataOf, pageOf, parseBatchAnswer, ServerAnswer } from './replies';

// Buyers offer less than the fixed price, and sellers answer.

/** An offer for the domain `ym`, made at `tjsj`. */
export const Offer = record({
  id: text,
  ym: text,
  /** 1: the buyer has until `fudqsj` to pay. */
  czxs: digits,
  fudqsj: text,
  gxsj: text,
  /** How it stands: 0 it waits for the seller, 2 withdrawn, 3 agreed to, 6 refused; and the same in words. */
  jyzt: digits,
  jyzt_txt: text,
  mjuid: text,
  tjsj: text,
  /** How long the seller can still answer. */
  tydqsj: text,
  /** For the seller: the offer, and the price before. */
  wtqian: text,
  wtqian2: text,
  xtpt: text,
  /** The listing. */
  ymid: text,
  /** 0 as long as it is open. */
  zt: digits,
  /** The least that the seller would take. */
  mj_yxqian: text,
  /** For the buyer: the offer, and the price before. */
  qian: text,
  qian2: text,
});
export type Offer = Infer<typeof Offer>;
type Standing = Pick<Offer, 'zt' | 'jyzt'>;

/** The seller can answer it, and the buyer withdraw it. */
export const canBeAnswered = ({ zt, jyzt }: Standing): boolean => zt === 0 && jyzt === 0;
export const canBePaid = ({ zt, jyzt }: Standing): boolean => zt === 0 && jyzt === 3;
export const hasReason = ({ jyzt }: Pick<Standing, 'jyzt'>): boolean => jyzt === 6;
export const timeToAnswer = ({ jyzt, tydqsj }: Pick<Offer, 'jyzt' | 'tydqsj'>): string =>
  jyzt === 0 ? tydqsj : '--';
export const timeToPay = ({ czxs, fudqsj }: Pick<Offer, 'czxs' | 'fudqsj'>): string =>
  czxs === 1 ? `(${fudqsj})` : '';

/** The states to choose from, beside the offers. */
const OffersExtra = record({ jyzt: choicesByLabel });

/** Offers in the state `jyzt`, made from one day to another, with the words `sou`. */
interface OfferQuery {
  readonly jyzt?: string;
  readonly from?: string;
  readonly to?: string;
  readonly sou?: string;
}

const listFields = (paging: Pagination, { jyzt, from, to, sou }: OfferQuery) => ({
  ...paging,
  jyzt: jyzt || undefined,
  sj: from && to ? `${from}_${to}` : undefined,
  sou: sou || undefined,
});

export const getReceivedOffers = call('user_ym/mylist', {
  fields: listFields,
  reply: pageOf(Offer, OffersExtra),
});
export const getMadeOffers = call('user_ym/tjlist', {
  fields: listFields,
  reply: pageOf(Offer, OffersExtra),
});

// --- The buyer; `ty` of an earlier answer agrees to what that one asked ---

/** Offers `jg` for a listing. The codes -11 and -12 ask whether the user agrees. */
export const makeOffer = call('ykj/addkj', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (id: string, jg: string, ty?: string) => ({ tongyi: '1', id, jg, ty: ty || undefined }),
  reply: ServerAnswer.parse,
});

/** An offer `qian` for the listing `id`, with a remark `sm`. */
export interface BatchOffer {
  readonly id: string;
  readonly qian: string;
  readonly ym: string;
  readonly sm: string;
}

export const makeOffers = call('ykj/pl_addkj', {
  idempotencyKey: ['idlb'],
  quiet: true,
  returnRefusal: true,
  fields: (offers: readonly BatchOffer[], ty?: string) => ({
    ...columnFields({
      idlb: offers.map(({ id }) => id),
      qianlb: offers.map(({ qian }) => removeGrouping(qian)),
      ymlb: offers.map(({ ym }) => ym),
      smlb: offers.map(({ sm }) => sm),
    }),
    ty: ty || undefined,
  }),
  reply: parseBatchAnswer,
});

/** Pays for what the seller has agreed to. */
export const payOffer = call('user_ym/pay', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (id: string, ty?: string) => ({ id, ty: ty || undefined }),
  reply: ServerAnswer.parse,
});

export const withdrawOffer = call('user_ym/qx', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

// --- The seller ---

/** `tongyi` agrees; a refusal may say in `yxqian` what the seller would take. */
type OfferAnswer = { readonly tongyi: '1' } | { readonly yxqian: string };

/** To the server, an id alone is a refusal. */
export const answerOffer = call('user_ym/kjzt', {
  idempotencyKey: ['id'],
  fields: (id: string, answer: OfferAnswer) =>
    'tongyi' in answer ? { id, tongyi: answer.tongyi } : { id, yxqian: answer.yxqian || undefined },
  reply: ServerAnswer.parse,
});

/** Fails while the account is protected against changes. Whatever else the server says, offers can be answered. */
export const checkOffersAnswerable = call('user_ym/kjzt', { loading: '', returnRefusal: true });

/**
 * Which offers the seller `uid` takes: from `kjbl` percent of the price on, where 100 means none, and for listings from
 * the price `kjzuidj` on. What reaches `kjzdty` is agreed to by itself.
 */
export const OfferSettings = record({ uid: text, kjbl: text, kjzuidj: text, kjzdty: text });
export type OfferSettings = Infer<typeof OfferSettings>;

export const getOfferSettings = call('user_ym/my_kj_info', { reply: dataOf(OfferSettings) });

/** Takes only what has changed. */
export const setOfferSettings = call('user_ym/dianpu_xgset', {
  idempotencyKey: 'repeatable',
  fields: ({ kjzdty, kjzuidj, kjbl }: Partial<Omit<OfferSettings, 'uid'>>) => ({ kjzdty, kjzuidj, kjbl }),
  reply: ServerAnswer.parse,
});

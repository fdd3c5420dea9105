import { removeGrouping } from '#/base/money';
import { choicesByLabel, digits, type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, columnFields } from './call';
import { dataOrEmpty, pageOf, parseBatchAnswer, ServerAnswer } from './replies';

// A buyer offers less than the fixed price of a listing. The seller accepts or refuses.

/** An offer for the domain `ym`, made at `tjsj`. */
export const Offer = record({
  id: text,
  ym: text,
  /** 1: the buyer's time to pay is limited. `fudqsj` is the remaining time. */
  czxs: digits,
  fudqsj: text,
  gxsj: text,
  /** The state as a code, with its text: 0 waits for the seller, 2 withdrawn, 3 accepted, 6 refused. */
  jyzt: digits,
  jyzt_txt: text,
  mjuid: text,
  tjsj: text,
  /** The remaining time in which the seller can answer. */
  tydqsj: text,
  /** Only in the seller's list: the offer (`wtqian`) and the listed price (`wtqian2`). */
  wtqian: text,
  wtqian2: text,
  xtpt: text,
  /** The id of the listing. */
  ymid: text,
  /** 0 as long as the seller can still answer or the buyer can still pay. 1 if the offer has ended. */
  zt: digits,
  /** The lowest price that the seller would accept. */
  mj_yxqian: text,
  /** Only in the buyer's list: the offer (`qian`) and the listed price (`qian2`). */
  qian: text,
  qian2: text,
});
export type Offer = Infer<typeof Offer>;
type Standing = Pick<Offer, 'zt' | 'jyzt'>;

/** Whether the seller can answer the offer. While this is true, the buyer can withdraw the offer. */
export const canBeAnswered = ({ zt, jyzt }: Standing): boolean => zt === 0 && jyzt === 0;
export const canBePaid = ({ zt, jyzt }: Standing): boolean => zt === 0 && jyzt === 3;
export const hasReason = ({ jyzt }: Pick<Standing, 'jyzt'>): boolean => jyzt === 6;
export const timeToAnswer = ({ jyzt, tydqsj }: Pick<Offer, 'jyzt' | 'tydqsj'>): string =>
  jyzt === 0 ? tydqsj : '--';
export const timeToPay = ({ czxs, fudqsj }: Pick<Offer, 'czxs' | 'fudqsj'>): string =>
  czxs === 1 && fudqsj ? `(${fudqsj})` : '';

/** The lists of offers also return the options for their state filter. */
const OffersExtra = record({ jyzt: choicesByLabel });

/**
 * Selects the offers in the state `jyzt` that contain the words `sou`. The list is only filtered by date if both `from`
 * and `to` are set.
 */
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

// --- Calls of the buyer. If a reply asks for a confirmation, the next request contains the `ty` of this reply ---

/** Offers the price `jg` for the listing `id`. The reply codes -11 and -12 mean that the user has to confirm first. */
export const makeOffer = call('ykj/addkj', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (id: string, jg: string, ty?: string) => ({ tongyi: '1', id, jg, ty: ty || undefined }),
  reply: ServerAnswer.parse,
});

/** An offer of `qian` for the listing `id`, with the remark `sm`. */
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

/** Pays for an offer that the seller has accepted. */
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

// --- Calls of the seller ---

/**
 * With `tongyi`, the seller accepts the offer. With `yxqian`, the seller refuses the offer. `yxqian` is the price that
 * the seller would accept, or empty.
 */
type OfferAnswer = { readonly tongyi: '1' } | { readonly yxqian: string };

/** Accepts or refuses an offer. A request without `tongyi` and `yxqian` counts as a refusal. */
export const answerOffer = call('user_ym/kjzt', {
  idempotencyKey: ['id'],
  fields: (id: string, answer: OfferAnswer) =>
    'tongyi' in answer ? { id, tongyi: answer.tongyi } : { id, yxqian: answer.yxqian || undefined },
  reply: ServerAnswer.parse,
});

/**
 * Checks whether the seller can answer offers now. Throws if the account protection is on. Other refusals throw no
 * error, because they don't prevent an answer.
 */
export const checkOffersAnswerable = call('user_ym/kjzt', {
  canRetry: true,
  loading: '',
  returnRefusal: true,
});

/**
 * Which offers the seller `uid` accepts. `kjbl` is the lowest offer in percent of the price. 100 means that the seller
 * accepts no offers. Listings cheaper than `kjzuidj` get no offers. An offer of at least `kjzdty` percent of the price
 * is accepted automatically.
 */
export const OfferSettings = record({ uid: text, kjbl: text, kjzuidj: text, kjzdty: text });
export type OfferSettings = Infer<typeof OfferSettings>;

export const getOfferSettings = call('user_ym/my_kj_info', { reply: dataOrEmpty(OfferSettings) });

/** Changes the seller's rules for offers. A rule that is missing in the argument stays the same. */
export const setOfferSettings = call('user_ym/dianpu_xgset', {
  idempotencyKey: 'repeatable',
  fields: ({ kjzdty, kjzuidj, kjbl }: Partial<Omit<OfferSettings, 'uid'>>) => ({ kjzdty, kjzuidj, kjbl }),
  reply: ServerAnswer.parse,
});

import { type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from './call';
import { optionsOf } from './options';
import { pageOf, ServerAnswer } from './replies';

// In an entrusted purchase, the user wants to buy a domain that belongs to somebody else. A broker of the registrar
// asks the owner to sell the domain.

/** An entrusted purchase of the domain `ym`, requested at `tjsj`. `zt` is the state as a code, `zt_txt` as text. */
export const Entrustment = record({
  id: text,
  /** The state. 0 and 1: the buyer can still change the offer. 3: the seller and the buyer have to accept or refuse. */
  zt: int,
  /** The decisions of the seller (`mjzt`) and of the buyer (`maizt`). "9": no decision yet. */
  mjzt: text,
  maizt: text,
  uid: text,
  ym: text,
  /** The buyer's offer (`bjqian`) and the seller's price (`mjqian`). */
  bjqian: text,
  mjqian: text,
  tjsj: text,
  kfuid: text,
  zt_txt: text,
  msg: text,
});
export type Entrustment = Infer<typeof Entrustment>;

/** The domain `ym`, the offer `bjqian`, and the buyer: name `xm`, sex `xb`, mobile number `sj`, message `sm`. */
export interface EntrustmentRequest {
  readonly ym: string;
  readonly bjqian: string;
  /** Whether the user once owned the domain (`sfyy`), and whether the user has already contacted the owner (`sflx`). */
  readonly sfyy: boolean;
  readonly sflx: boolean;
  readonly xm: string;
  readonly xb: string;
  readonly sj: string;
  readonly qq: string;
  readonly sm: string;
}

export const entrustPurchase = call('user_ym/zj_add', {
  idempotencyKey: ['ym'],
  loading: '委托申请提交中...',
  fields: ({ ym, bjqian, sfyy, sflx, xm, xb, sj, qq, sm }: EntrustmentRequest) => ({
    ym,
    bjqian,
    sfyy: sfyy ? 1 : 0,
    sflx: sflx ? 1 : 0,
    xm,
    xb,
    sj,
    qq,
    sm,
    chkagreement: 1,
  }),
});

export interface EntrustmentQuery {
  readonly sou: string;
  readonly zt: string;
}

/** The purchases that the user has entrusted to the broker. */
export const getOwnEntrustments = call('user_ym/wt_list', {
  fields: (paging: Pagination, { sou, zt }: EntrustmentQuery) => ({ ...paging, sou, zt }),
  reply: pageOf(Entrustment),
});

/** The purchases that other users have requested for the user's domains. */
export const getReceivedEntrustments = call('user_ym/wt_list2', {
  fields: (paging: Pagination, { sou, zt }: EntrustmentQuery) => ({ ...paging, sou, zt }),
  reply: pageOf(Entrustment),
});

/** Returns the filter options for the state of entrusted purchases. */
export const getEntrustmentStates = optionsOf('wtzt', { wtzt: 1 });

/** Returns the QQ number of the broker. */
export const getBrokerQQ = call('user_ym/wt_kfqq', {
  canRetry: true,
  loading: '',
  fields: (id: string) => ({ id }),
  reply: ({ data }) => text(data),
});

export const getEntrustmentProgress = call('user_ym/wt_log', {
  fields: (id: string) => ({ id }),
  reply: ({ data }) => texts(data),
});

// `loading: ''` covers the page until the server has replied. Otherwise the user could accept a purchase and also
// refuse it before the first reply.

// --- The seller's decision ---

export const refuseAsSeller = call('user_ym/wt_seller_no', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (id: string) => ({ id }),
});

/** Accepts the buyer's offer. */
export const agreeAsSeller = call('user_ym/wt_seller_ok', {
  idempotencyKey: ['id'],
  loading: '',
  fields: (id: string) => ({ id }),
});

// --- The buyer's decision ---

/** Cancels the purchase. The seller gets the buyer's deposit. `sm` is the reason. */
export const withdrawAsBuyer = call('user_ym/wt_buyer_no', {
  idempotencyKey: ['id'],
  loading: '',
  fields: (id: string, sm: string) => ({ id, sm }),
});

/** Pays for the domain. */
export const payAsBuyer = call('user_ym/wt_buyer_ok', {
  idempotencyKey: ['id'],
  loading: '',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

export const changeEntrustedAmount = call('user_ym/wt_xgbj', {
  idempotencyKey: 'repeatable',
  fields: (id: string, qian: string) => ({ id, qian }),
});

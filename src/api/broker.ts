import { type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from './call';
import { optionsOf } from './options';
import { pageOf, ServerAnswer } from './replies';

// A broker of the registrar asks the owner of a domain whether the user can buy it.

/** Such a request for the domain `ym`, made at `tjsj`: its state as code `zt` and in words. */
export const Entrustment = record({
  id: text,
  /** 3: both sides are asked; with 0 and 1 the buyer can still change the offer. */
  zt: int,
  /** How the seller and the buyer stand; "9" while they are asked. */
  mjzt: text,
  maizt: text,
  uid: text,
  ym: text,
  /** What the buyer offers, and what the seller wants. */
  bjqian: text,
  mjqian: text,
  tjsj: text,
  kfuid: text,
  zt_txt: text,
  msg: text,
});
export type Entrustment = Infer<typeof Entrustment>;

/** What the user offers for `ym`, and who asks: name `xm`, sex `xb`, mobile number `sj`, and a message `sm`. */
export interface EntrustmentRequest {
  readonly ym: string;
  readonly bjqian: string;
  /** The user once owned the domain, or has asked its owner already. */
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

/** What the user wants to buy. */
export const getOwnEntrustments = call('user_ym/wt_list', {
  fields: (paging: Pagination, { sou, zt }: EntrustmentQuery) => ({ ...paging, sou, zt }),
  reply: pageOf(Entrustment),
});

/** What others want to buy of the user. */
export const getReceivedEntrustments = call('user_ym/wt_list2', {
  fields: (paging: Pagination, { sou, zt }: EntrustmentQuery) => ({ ...paging, sou, zt }),
  reply: pageOf(Entrustment),
});

/** The states to choose from. */
export const getEntrustmentStates = optionsOf('wtzt', { wtzt: 1 }).with({ loading: '' });

/** How to reach the broker. */
export const getBrokerQQ = call('user_ym/wt_kfqq', {
  fields: (id: string) => ({ id }),
  reply: ({ data }) => text(data),
});

export const getEntrustmentProgress = call('user_ym/wt_log', {
  fields: (id: string) => ({ id }),
  reply: ({ data }) => texts(data),
});

// Each side can say yes or no, but not both at once: the page is covered until the server has the answer.

// --- The seller's answer ---

export const refuseAsSeller = call('user_ym/wt_seller_no', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (id: string) => ({ id }),
});

/** Sells the domain. */
export const agreeAsSeller = call('user_ym/wt_seller_ok', {
  idempotencyKey: ['id'],
  loading: '',
  fields: (id: string) => ({ id }),
});

// --- The buyer's answer ---

/** The buyer's deposit goes to the seller; `sm` says why. */
export const withdrawAsBuyer = call('user_ym/wt_buyer_no', {
  idempotencyKey: ['id'],
  loading: '',
  fields: (id: string, sm: string) => ({ id, sm }),
});

/** Pays. */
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

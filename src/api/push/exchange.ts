import { amount, type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// Two accounts exchange domains. The sender starts the exchange, and the receiver accepts it.

/** The sender `uid` offers the domains `uymlb` to the receiver `puid`. */
export const Exchange = record({
  czsj: text,
  id: text,
  /** The time when the exchange was completed. */
  oksj: text,
  puid: text,
  qian: amount,
  uid: text,
  uymlb: texts,
  /** The state. 2: completed. 3: failed. */
  zt: int,
  zt_txt: text,
});
export type Exchange = Infer<typeof Exchange>;

/** `fs` "0" returns the exchanges that the user has started, "1" those that the user has received. */
export const getExchanges = call('user_ym/jiaohuan_list', {
  fields: (paging: Pagination, { fs, sou }: { readonly fs: '0' | '1'; readonly sou: string }) => ({
    ...paging,
    fs,
    sou,
  }),
  reply: pageOf(Exchange, record({ code: int })),
});

/**
 * The sender `uid` gives the domains `uymlb` and gets the domains `pymlb` of the receiver `puid`. The exchange was
 * completed at `oksj`.
 */
export const ExchangeDetail = record({
  /** The user's own side: "发起方" (sender) or "接收方" (receiver). */
  fang: text,
  /** The registrar's service fee. */
  fwqian: text,
  id: text,
  oksj: text,
  puid: text,
  pymlb: texts,
  /**
   * The extra payment between the two sides. `qianfs` 1: the sender pays. 2: the receiver pays. Other values: there is
   * no extra payment.
   */
  qian: text,
  qianfs: int,
  uid: text,
  uymlb: texts,
  /** The state. 0: waits for the receiver. 1: waits for the sender. 2: completed. */
  zt: int,
  zt_txt: text,
});
export type ExchangeDetail = Infer<typeof ExchangeDetail>;

export const sideText = ({ fang }: Pick<ExchangeDetail, 'fang'>): string => `您是${fang}`;
export const exchangeNumber = ({ id }: Pick<ExchangeDetail, 'id'>): string => `Bh_${id}`;

export const getExchangeDetail = call('user_ym/jh_xq', {
  fields: (id: string) => ({ id }),
  reply: dataOf(ExchangeDetail),
});

/**
 * Offers the domains, one per line, to another account. `pemail` and `puid` are the email address and the id of this
 * account.
 */
export const offerExchange = call('user_ym/jiaohuan', {
  idempotencyKey: ['ymlb'],
  fields: (domains: string, fzid: string, pemail: string, puid: string) => ({
    fzid,
    ymlb: domains,
    puid,
    pemail,
    chkagreement: 1,
  }),
});

/**
 * Answers an exchange. `answer` is one of these values:
 *
 * - "0": the receiver accepts and gives `domains`. `id` is the id of the sender's account.
 * - "1": the sender confirms. `id` is the id of the receiver's account.
 * - "2": cancels the exchange. `id` is the id of the exchange.
 */
export const answerExchange = call('user_ym/jiaohuan_cz', {
  idempotencyKey: ['id', 'ymlb'],
  fields: (domains: string, answer: string, id: string) => ({
    fs: answer,
    id,
    ...(answer !== '2' && { chkagreement: '1', ymlb: domains }),
  }),
});

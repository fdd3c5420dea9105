import { amount, type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// Two accounts swap domains.

/** The account `uid` gives the domains `uymlb` to `puid`. */
export const Exchange = record({
  czsj: text,
  id: text,
  /** When it was done. */
  oksj: text,
  puid: text,
  qian: amount,
  uid: text,
  uymlb: texts,
  /** 2 done, 3 failed. */
  zt: int,
  zt_txt: text,
});
export type Exchange = Infer<typeof Exchange>;

/** `fs` "0" for those that the user has begun, "1" for the others. */
export const getExchanges = call('user_ym/jiaohuan_list', {
  fields: (paging: Pagination, { fs, sou }: { readonly fs: '0' | '1'; readonly sou: string }) => ({
    ...paging,
    fs,
    sou,
  }),
  reply: pageOf(Exchange, record({ code: int })),
});

/** The account `uid` gives `uymlb` and gets `pymlb` from `puid`. */
export const ExchangeDetail = record({
  /** The user's own side: "发起方" or "接收方". */
  fang: text,
  /** What the registrar takes for it. */
  fwqian: text,
  id: text,
  oksj: text,
  puid: text,
  pymlb: texts,
  /** What one side pays to the other; `qianfs` says which, if 1 or 2. */
  qian: text,
  qianfs: int,
  uid: text,
  uymlb: texts,
  /** 0 waits for the domains of the other side, 1 for who has begun it, 2 is done. */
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

/** Offers these domains, one a line, to an account that is named by its e-mail address and its id. */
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
 * With the answer "2" the exchange `id` ends. With "0" and "1" it goes on, for these domains of the receiver; `id` then
 * names the other account.
 */
export const answerExchange = call('user_ym/jiaohuan_cz', {
  idempotencyKey: ['id', 'ymlb'],
  fields: (domains: string, answer: string, id: string) => ({
    fs: answer,
    id,
    ...(answer !== '2' && { chkagreement: '1', ymlb: domains }),
  }),
});

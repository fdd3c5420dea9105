import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, pageOf, ServerAnswer } from '../replies';

// A push hands domains to another account, for nothing or for a price that the receiver pays.

/** A push of `ymsl` domains, `ymlb`, from the account `uid` to `puid`, for `qian`; `sm` is what the sender says. */
export const ReceivedPush = record({
  id: int,
  /** 0 open, 1 accepted, 4 ended in a way that lets the sender push again. */
  zt: int,
  uid: text,
  puid: text,
  ymlb: text,
  qian: text,
  sm: text,
  sj: text,
  zt_txt: text,
  /** How the money goes to the sender: see `NewPush`. */
  zffs: text,
  zffs_txt: text,
  /** The receiver's own remark. */
  pbz: text,
  ymsl: int,
});
export type ReceivedPush = Infer<typeof ReceivedPush>;

/** Those that are open and free can be accepted together. */
export const canChoose = ({ qian, zt }: Pick<ReceivedPush, 'qian' | 'zt'>): boolean =>
  zt === 0 && /\d/.test(qian) && parseAmount(qian) === 0;

export const SentPush = record({
  ...ReceivedPush.fields,
  /** "1": the way of payment no longer holds. */
  xshg: text,
  /** For how many days the money can't be withdrawn. */
  tian_txt: text,
  /** 1 while the push is checked, 2 when that has failed. */
  ifpd: int,
  puidx: text,
  uidx: text,
  ymlbx: text,
});
export type SentPush = Infer<typeof SentPush>;

export const isStruckOut = ({ xshg }: Pick<SentPush, 'xshg'>): boolean => xshg === '1';
export const payoutText = ({ tian_txt: days }: Pick<SentPush, 'tian_txt'>): string =>
  t('该笔余额收款，自买家接受之时起{days}不可提现，可以用于任何消费！', { days });

export interface PushQuery {
  readonly sou: string;
  readonly zt: string;
}
const byWords = (paging: Pagination, { sou, zt }: PushQuery) => ({ ...paging, sou, zt });

export const getReceivedPushes = call('user_ym/pushin_list', {
  fields: byWords,
  reply: pageOf(ReceivedPush),
});

export const getSentPushes = call('user_ym/push_list', {
  fields: byWords,
  reply: pageOf(SentPush),
});

/** The domains of a push one by one. */
export const PushedDomain = record({
  puid: text,
  qian: text,
  sm: text,
  uid: text,
  zt: int,
  ymlb: texts,
});

export const getPushedDomains = call('user_ym/push_xq', {
  fields: (id: number) => ({ id }),
  reply: (json) => PushedDomain(json.data),
});

// --- Sending ---

export interface NewPush {
  /** The group that was imported last. */
  readonly fzid: string;
  /** One domain a line. */
  readonly ymlb: string;
  readonly puid: string;
  readonly sm: string;
  readonly qian: string;
  /** "0" for nothing, "1" for a price. */
  readonly pushfs: string;
  /** The money goes to the balance, "0", to Alipay, "1", or to the part of the balance that can only be spent, "2". */
  readonly zffs: string;
}

/** Domains that can't be pushed: each with the reason, or only its name. */
const refusedDomains = (value: unknown): readonly ServerAnswer[] =>
  texts(value)
    .map((item) => ServerAnswer(item) ?? ServerAnswer.parse({ ym: item }))
    .filter(({ ym }) => ym.trim() !== '');

export const pushDomains = call('user_ym/push', {
  idempotencyKey: ['ymlb'],
  returnRefusal: true,
  fields: ({ fzid, ymlb, puid, sm, qian, pushfs, zffs }: NewPush) => ({
    fzid,
    ymlb,
    puid,
    sm,
    qian,
    pushfs,
    zffs,
    chkagreement: '1',
  }),
  reply: answerWith(refusedDomains).parse,
});

export const changePushAmount = call('user_ym/push_gqian', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (qian: string, id: number) => ({ qian, id }),
});

export const cancelPush = call('user_ym/push_cz', {
  idempotencyKey: 'repeatable',
  fields: (id: number) => ({ id, fs: '2', qkjx: '0' }),
});

// --- Receiving ---

/** The code with which the server asks once more; its `ty` then goes along with the next attempt. */
export const ASKS_AGAIN = -9;
/** It must be paid by Alipay first: the order is `data` or, without one, `alipay`. */
export const ASKS_FOR_PAYMENT = -10;
/** The receiver has no registrant template yet. */
export const ASKS_FOR_TEMPLATE = -11;

/** What the payment app says of a payment, signed for the server. */
export const AlipayReceipt = record({ sign: text, sign_type: text, alipay_trade_app_pay_response: text });

/** `qkjx` "1" clears the domains' DNS records, "2" keeps them; for many pushes at once it is "0". */
export const receivePushes = call('user_ym/push_cz', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (id: number, qkjx: '0' | '1' | '2', { ty }: { readonly ty?: string } = {}) => ({
    id,
    fs: '1',
    qkjx,
    ty: ty || undefined,
  }),
  reply: answerWith((data) => (typeof data === 'string' ? data : ''), { alipay: text }).parse,
});

export const refusePushes = call('user_ym/push_cz', {
  idempotencyKey: 'repeatable',
  fields: (id: number) => ({ id, fs: '3', qkjx: '0' }),
});

export const setPushRemark = call('user_ym/push_bz', {
  idempotencyKey: 'repeatable',
  fields: (id: number, remark: string) => ({ id, bz: remark, fs: '2' }),
});

import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, pageOf, ServerAnswer } from '../replies';

// A push transfers domains to another account, either free of charge or for a price that the receiver pays.

/**
 * A push of the domains `ymlb` from the account `uid` to the account `puid`. `ymsl` is the number of domains, `qian`
 * the price, `sm` the sender's message.
 */
export const ReceivedPush = record({
  id: int,
  /** The state. 0: the receiver hasn't answered yet. 1: accepted. 4: ended, but the sender can repeat the push. */
  zt: int,
  uid: text,
  puid: text,
  ymlb: text,
  qian: text,
  sm: text,
  sj: text,
  zt_txt: text,
  /** How the sender gets the money: see `NewPush`. */
  zffs: text,
  zffs_txt: text,
  /** The receiver's own remark. */
  pbz: text,
  ymsl: int,
});
export type ReceivedPush = Infer<typeof ReceivedPush>;

/**
 * Whether the push can be selected. Several pushes can be accepted together if they are free of charge and not answered
 * yet.
 */
export const canChoose = ({ qian, zt }: Pick<ReceivedPush, 'qian' | 'zt'>): boolean =>
  zt === 0 && parseAmount(qian) === 0;

export const SentPush = record({
  ...ReceivedPush.fields,
  /** "1": the payment method is shown crossed out, with a note that the money can't be withdrawn yet. */
  xshg: text,
  /** How long the money can't be withdrawn, for example "7天". */
  tian_txt: text,
  /** 1 while the server checks the push, 2 if the check has failed. */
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

/** The details of a push. `ymlb` lists its domains. */
export const PushedDomain = record({
  puid: text,
  qian: text,
  sm: text,
  uid: text,
  zt: int,
  ymlb: texts,
});

export const getPushedDomains = call('user_ym/push_xq', {
  canRetry: true,
  fields: (id: number) => ({ id }),
  reply: (json) => PushedDomain(json.data),
});

// --- Sending ---

export interface NewPush {
  /** The id of the group whose domains the user has imported into the form. Empty if the user has imported no group. */
  readonly fzid: string;
  /** The domains, one per line. */
  readonly ymlb: string;
  readonly puid: string;
  readonly sm: string;
  readonly qian: string;
  /** "0": free of charge. "1": for the price `qian`. */
  readonly pushfs: string;
  /**
   * How the sender gets the money. "0": on the balance. "1": by Alipay. "2": on the balance, but the sender can only
   * use the money for purchases.
   */
  readonly zffs: string;
}

/** Reads the domains that can't be pushed. Each item is a record with the reason, or only a domain name. */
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

/** The reply code if the user has to confirm. The request is then sent again with the `ty` of the reply. */
export const ASKS_AGAIN = -9;
/**
 * The reply code if the receiver has to pay with Alipay first. The payment order is `data` or, if that is empty,
 * `alipay`.
 */
export const ASKS_FOR_PAYMENT = -10;
/** The reply code if the receiver has no registrant template yet. */
export const ASKS_FOR_TEMPLATE = -11;

/** The result of a payment, as the Alipay app returns it. The signature `sign` proves the payment to the server. */
export const AlipayReceipt = record({ sign: text, sign_type: text, alipay_trade_app_pay_response: text });

/**
 * Accepts a push. `qkjx` "1" deletes the DNS records of the domains, "2" keeps them. It is "0" if many pushes are
 * accepted at once.
 */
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

import { md5Hex } from '#/base/crypto';
import { type Infer, int, orEmpty, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';

/**
 * The payment methods for a recharge of the account `uid`. "1" means that a method is available. If `xz` is "1", no
 * method is available.
 */
export const RechargeOffer = record({
  qian: text,
  host: text,
  uid: text,
  email: text,
  wx: text,
  xz: text,
  wy: text,
  /** Bank transfer. */
  yhhk: text,
  /** Alipay. */
  zfb: text,
  hsq: text,
  /** Alipay+. */
  antom: text,
  /** Digital currency. */
  mct: text,
  paypal: text,
  /** WeChat Pay outside of mainland China. `wx` is WeChat Pay in mainland China. */
  wechat: text,
  xtpt: text,
  /** Payment in instalments with Alipay. */
  huabei: text,
});
export type RechargeOffer = Infer<typeof RechargeOffer>;

/** The account that receives the money: the user's own account, or another account that the user has entered. */
export type RechargedAccount = Pick<RechargeOffer, 'uid' | 'email'>;

export const getRechargeOffer = call('user_main/v_chong', { reply: dataOf(RechargeOffer) });

/** The order in the format that the Alipay app expects. */
export const AlipayOrder = record({ orderString: text });

/** `WXPay` is the address of the page that opens WeChat: a full address, or a path on the API server. */
export const RechargeOrder = record({ ALIPay: orEmpty(AlipayOrder), WXPay: text });

const order = (path: string, more = {}) =>
  call(path, {
    server: 'API_RECHARGE_URL',
    fields: (money: string, { uid, email }: RechargedAccount) => ({
      money,
      user_id: uid,
      payType: '1',
      key: md5Hex(money + uid + settings.RECHARGE_SALT),
      email,
      ...more,
    }),
    reply: dataOf(RechargeOrder),
  });

/** The payment methods of the brand Korvan. Each method creates an order, which the user then pays in another app. */
export const openRechargeOrder = {
  aliPay: order('pay_app/alipay'),
  huabei: order('pay_app/alipay', { huabei: '1' }),
  wx: order('pay_wap/wx'),
} as const;

/**
 * Creates an order for the brand Sorvi. The user pays the order `id` at the address `url`. `td` is the payment channel.
 */
export const openSorviOrder = call('pay', {
  loading: '',
  fields: (qian: string, { uid, email }: RechargedAccount, td: string) => ({
    qian,
    uid,
    chkagreement: '1',
    fs: '1',
    email,
    td,
  }),
  reply: record({ id: text, url: text }).parse,
});

/** Returns code 1 once the order is paid. */
export const getWechatPayment = call('pay/wechatzt', {
  quiet: true,
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

// --- Verification of a recharge with a QR code. `token` identifies the code. ---

export const ProofCode = record({ img_url: text, url: text, token: text, yztext: text });

export const ProofCodeAnswer = answerWith(orEmpty(ProofCode), { lianjie: text });
export type ProofCodeAnswer = Infer<typeof ProofCodeAnswer>;

/**
 * Whether `img_url` is the address of a picture of the QR code. Otherwise, `img_url` is the text from which the app
 * makes the QR code.
 */
export const isPicture = ({ lianjie }: Pick<ProofCodeAnswer, 'lianjie'>): boolean => lianjie !== '1';

/**
 * Returns the QR code with which the user verifies the recharge `id`. `lx` is the kind of recharge, from the field `sm`
 * of `RefundableRecharge`.
 */
export const getProofCode = call('user_main/czyz_ewm', {
  fields: (id: string, lx: string) => ({ lx, id }),
  reply: ProofCodeAnswer.parse,
});

/**
 * `data` is the state of the verification. 9: the user has scanned the code. 10: a face check has to follow. 1: the
 * user has confirmed the recharge. 2: the user has denied it.
 */
export const getProofResult = call('user_main/czyz_ewm_sao', {
  quiet: true,
  returnRefusal: true,
  fields: (lx: string, token: string) => ({ lx, token }),
  reply: answerWith(int).parse,
});

import { md5Hex } from '#/base/crypto';
import { type Infer, int, orEmpty, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';

/** Whose account `uid` it is, and the ways to pay: "1" is on offer. With `xz` "1" there is none at all. */
export const RechargeOffer = record({
  qian: text,
  host: text,
  uid: text,
  email: text,
  wx: text,
  xz: text,
  wy: text,
  /** Bank remittance. */
  yhhk: text,
  /** Alipay. */
  zfb: text,
  hsq: text,
  antom: text,
  /** Digital currency. */
  mct: text,
  paypal: text,
  /** WeChat Pay outside of the mainland, where `wx` is the one inside. */
  wechat: text,
  xtpt: text,
  /** Instalments by Alipay. */
  huabei: text,
});
export type RechargeOffer = Infer<typeof RechargeOffer>;

/** The account that gets the money: the user's own, or the one that was typed in. */
export type RechargedAccount = Pick<RechargeOffer, 'uid' | 'email'>;

export const getRechargeOffer = call('user_main/v_chong', { reply: dataOf(RechargeOffer) });

/** The order as Alipay's own app takes it. */
export const AlipayOrder = record({ orderString: text });

/** `WXPay` is the page that leads to WeChat, as an address or a path of the API. */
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

/** Korvan's ways: each opens an order, which the user then pays elsewhere. */
export const openRechargeOrder = {
  aliPay: order('pay_app/alipay'),
  huabei: order('pay_app/alipay', { huabei: '1' }),
  wx: order('pay_wap/wx'),
} as const;

/** Sorvi's way: the order `id` is paid at `url`, through the channel `td`. */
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

/** Code 1 once the order is paid. */
export const getWechatPayment = call('pay/wechatzt', {
  quiet: true,
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

// --- Who has sent a recharge has to prove it, with a QR code that stands for `token` ---

export const ProofCode = record({ img_url: text, url: text, token: text, yztext: text });

export const ProofCodeAnswer = answerWith(orEmpty(ProofCode), { lianjie: text });
export type ProofCodeAnswer = Infer<typeof ProofCodeAnswer>;

/** Whether `img_url` is the address of a picture, and not the text of the code. */
export const isPicture = ({ lianjie }: Pick<ProofCodeAnswer, 'lianjie'>): boolean => lianjie !== '1';

/** `lx` is the kind of proof that the recharge asks for, its `sm`. */
export const getProofCode = call('user_main/czyz_ewm', {
  fields: (id: string, lx: string) => ({ lx, id }),
  reply: ProofCodeAnswer.parse,
});

/** `data` is 9 once the code was scanned, 10 when a face has to follow, 1 for a yes and 2 for a no. */
export const getProofResult = call('user_main/czyz_ewm_sao', {
  quiet: true,
  returnRefusal: true,
  fields: (lx: string, token: string) => ({ lx, token }),
  reply: answerWith(int).parse,
});

import { md5Encrypt } from '#/base/crypto';
import { always, int, type Of, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import { call } from '../call';
import { dataOf, resp } from '../replies';

/** Whose account `uid` it is, and the ways to pay: "1" is on offer. With `xz` "1" there is none at all. */
export const ChargeTypeData = record({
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
export type ChargeTypeData = Of<typeof ChargeTypeData>;

/** The account that gets the money: the user's own, or the one that was typed in. */
export type ChargeAccount = Pick<ChargeTypeData, 'uid' | 'email'>;

export const getChargeType = call('user_main/v_chong', { reply: dataOf(ChargeTypeData) });

/** The order as Alipay's own app takes it. */
export const ALIPay = record({ orderString: text });
export type ALIPay = Of<typeof ALIPay>;

/** `WXPay` is the page that leads to WeChat, as an address or a path of the API. */
export const PayData = record({ ALIPay: always(ALIPay), WXPay: text });
export type PayData = Of<typeof PayData>;

const order = (path: string, more = {}) =>
  call(path, {
    server: 'API_RECHARGE_URL',
    fields: (money: string, { uid, email }: ChargeAccount) => ({
      money,
      user_id: uid,
      payType: '1',
      key: md5Encrypt(money + uid + settings.RECHARGE_SALT),
      email,
      ...more,
    }),
    reply: dataOf(PayData),
  });

/** Korvan's ways: each opens an order, which the user then pays elsewhere. */
export const doCharge = {
  aliPay: order('pay_app/alipay'),
  huabei: order('pay_app/alipay', { huabei: '1' }),
  wx: order('pay_wap/wx'),
} as const;

/** Sorvi's way: the order `id` is paid at `url`, through the channel `td`. */
export const charge = call('pay', {
  loading: '',
  fields: (qian: string, { uid, email }: ChargeAccount, td: string) => ({
    qian,
    uid,
    chkagreement: '1',
    fs: '1',
    email,
    td,
  }),
  reply: record({ id: text, url: text }).of,
});

/** Code 1 once the order is paid. */
export const wechatPayRes = call('pay/wechatzt', {
  quiet: true,
  mayRefuse: true,
  fields: (id: string) => ({ id }),
});

// --- Who has sent a recharge has to prove it, with a QR code that stands for `token` ---

export const ChargeVerifyData = record({ img_url: text, url: text, token: text, yztext: text });
export type ChargeVerifyData = Of<typeof ChargeVerifyData>;

export const RespChargeVerifyQrCode = resp(always(ChargeVerifyData), { lianjie: text });
export type RespChargeVerifyQrCode = Of<typeof RespChargeVerifyQrCode>;

/** Whether `img_url` is the address of a picture, and not the text of the code. */
export const isImgUrl = ({ lianjie }: Pick<RespChargeVerifyQrCode, 'lianjie'>): boolean => lianjie !== '1';

/** `lx` is the kind of proof that the recharge asks for, its `sm`. */
export const getChargeVerifyQrCode = call('user_main/czyz_ewm', {
  fields: (id: string, lx: string) => ({ lx, id }),
  reply: RespChargeVerifyQrCode.of,
});

/** `data` is 9 once the code was scanned, 10 when a face has to follow, 1 for a yes and 2 for a no. */
export const detectChargeVerifyResult = call('user_main/czyz_ewm_sao', {
  quiet: true,
  mayRefuse: true,
  fields: (lx: string, token: string) => ({ lx, token }),
  reply: resp(int).of,
});

import type { FundsList } from '#/api/funds/history';
import {
  iconPayAli,
  iconPayBank,
  iconPayBit,
  iconPayHuabei,
  iconPayPaypal,
  iconPayWechat,
  ykjIconBuyAccount,
} from '#/ui/pictures';

// Kinds of things that pages of several areas offer. Whoever shows a text passes it through `t`.

/** Ways to pay: the name goes with a link to the recharge page, the value to the server. */
export const PaymentMethod = {
  aliPay: { text: '支付宝支付', icon: iconPayAli, value: 'zfb' },
  antom: { text: 'Alipay+', icon: iconPayAli, value: 'antom' },
  // The server switches these two on and off one by one.
  wx: { text: '微信支付', icon: iconPayWechat, value: 'wx' },
  wechat: { text: '微信支付', icon: iconPayWechat, value: 'wechat' },
  paypal: { text: 'PayPal', icon: iconPayPaypal, value: 'paypal' },
  bitPay: { text: '数字货币支付', icon: iconPayBit, value: 'mct' },
  bank: { text: '银行汇款', icon: iconPayBank, value: 'yhhk' },
  huabei: { text: '花呗', icon: iconPayHuabei, value: 'huabei' },
  balance: { text: '账户余额', icon: ykjIconBuyAccount, value: 'balance' },
} as const;
export type PaymentMethod = keyof typeof PaymentMethod;

/** The lists of what has happened to the account's money, as tabs. */
export const FUNDS_TABS: Readonly<Record<FundsList, string>> = {
  detail: '资金明细',
  freeze: '冻结明细',
  refund: '充值退回',
  verify: '充值验证',
};

/** Whether a domain comes onto the market, or is there already: the value is the server's `czfs`. */
export const PublishAction = {
  publish: { name: '发布', value: '1' },
  update: { name: '修改', value: '2' },
} as const;
export type PublishAction = keyof typeof PublishAction;

/** How domains are sold, in the order of the tabs. */
export const SaleWay = {
  price: '一口价',
  orient: '定向一口价',
  publishReleaseAuction: '发布释放拍卖',
} as const;
export type SaleWay = keyof typeof SaleWay;

import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Column, Icon, RadioGroup, Row, Text } from '#/ui';
import {
  iconPayAli,
  iconPayBank,
  iconPayBit,
  iconPayHuabei,
  iconPayPaypal,
  iconPayWechat,
  ykjIconBuyAccount,
} from '#/ui/pictures';

/** The ways to pay. Links to the recharge page use the keys, the server uses `value`. */
export const PaymentMethod = {
  aliPay: { text: '支付宝支付', icon: iconPayAli, value: 'zfb' },
  antom: { text: 'Alipay+', icon: iconPayAli, value: 'antom' },
  // `wx` and `wechat` are both WeChat Pay. The server switches them on and off separately.
  wx: { text: '微信支付', icon: iconPayWechat, value: 'wx' },
  wechat: { text: '微信支付', icon: iconPayWechat, value: 'wechat' },
  paypal: { text: 'PayPal', icon: iconPayPaypal, value: 'paypal' },
  bitPay: { text: '数字货币支付', icon: iconPayBit, value: 'mct' },
  bank: { text: '银行汇款', icon: iconPayBank, value: 'yhhk' },
  huabei: { text: '花呗', icon: iconPayHuabei, value: 'huabei' },
  balance: { text: '账户余额', icon: ykjIconBuyAccount, value: 'balance' },
} as const;
export type PaymentMethod = keyof typeof PaymentMethod;

interface PaymentMethodsProps {
  readonly of: readonly PaymentMethod[];
  readonly value: PaymentMethod | undefined;
  readonly onChoose: (way: PaymentMethod) => unknown;
  /** Returns a text below the name of a payment method, such as the available balance. */
  readonly note?: (way: PaymentMethod) => ComponentChildren;
}

/** The payment methods, of which the user selects one. */
export const PaymentMethods = ({ of: ways, value, onChoose, note }: PaymentMethodsProps) => (
  <RadioGroup
    variant="rows"
    tall
    choices={ways.map((way) => ({
      value: way,
      label: <PaymentMethodLabel of={way}>{note?.(way)}</PaymentMethodLabel>,
    }))}
    value={value}
    onChoose={onChoose}
  />
);

interface PaymentMethodLabelProps {
  readonly of: PaymentMethod;
  readonly children?: ComponentChildren;
}

/** A payment method with its icon and name. */
export const PaymentMethodLabel = ({ of: way, children }: PaymentMethodLabelProps) => (
  <Row gap={10}>
    <Icon of={PaymentMethod[way].icon} size={28} />
    <Column>
      {t(PaymentMethod[way].text)}
      {children && (
        <Text size={12} tone="subtitle">
          {children}
        </Text>
      )}
    </Column>
  </Row>
);

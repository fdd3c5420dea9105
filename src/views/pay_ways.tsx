import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { PaymentWay } from '#/services/business_types';
import { Choose, Column, Picture, Row, Text } from '#/ui';

interface PayWaysProps {
  readonly of: readonly PaymentWay[];
  readonly value: PaymentWay | undefined;
  readonly onChoose: (way: PaymentWay) => unknown;
  /** Stands below a way's name, such as what the balance holds. */
  readonly note?: (way: PaymentWay) => ComponentChildren;
}

/** The ways to pay, of which one is chosen. */
export const PayWays = ({ of: ways, value, onChoose, note }: PayWaysProps) => (
  <Choose
    look="rows"
    choices={ways.map((way) => ({ value: way, label: <PayWay of={way}>{note?.(way)}</PayWay> }))}
    value={value}
    onChoose={onChoose}
  />
);

interface PayWayProps {
  readonly of: PaymentWay;
  readonly children?: ComponentChildren;
}

/** One of them by its picture and name. */
export const PayWay = ({ of: way, children }: PayWayProps) => (
  <Row gap={10}>
    <Picture of={PaymentWay[way].icon} size={28} />
    <Column>
      {t(PaymentWay[way].text)}
      {children && (
        <Text size={12} tone="subtitle">
          {children}
        </Text>
      )}
    </Column>
  </Row>
);

import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { PaymentMethod } from '#/services/business_types';
import { Column, Icon, RadioGroup, Row, Text } from '#/ui';

interface PaymentMethodsProps {
  readonly of: readonly PaymentMethod[];
  readonly value: PaymentMethod | undefined;
  readonly onChoose: (way: PaymentMethod) => unknown;
  /** Shown below the name of a payment method, such as the available balance. */
  readonly note?: (way: PaymentMethod) => ComponentChildren;
}

/** The payment methods, of which the user selects one. */
export const PaymentMethods = ({ of: ways, value, onChoose, note }: PaymentMethodsProps) => (
  <RadioGroup
    variant="rows"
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

import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { AccountPayType } from '#/services/business_types';
import { Choose, Column, Picture, Row, Text } from '#/ui';

interface PayWaysProps {
  readonly of: readonly AccountPayType[];
  readonly value: AccountPayType | undefined;
  readonly onChoose: (way: AccountPayType) => unknown;
  /** Stands below a way's name, such as what the balance holds. */
  readonly note?: (way: AccountPayType) => ComponentChildren;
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
  readonly of: AccountPayType;
  readonly children?: ComponentChildren;
}

/** One of them by its picture and name. */
export const PayWay = ({ of: way, children }: PayWayProps) => (
  <Row gap={10}>
    <Picture of={AccountPayType[way].icon} size={28} />
    <Column>
      {t(AccountPayType[way].text)}
      {children && (
        <Text size={12} tone="subtitle">
          {children}
        </Text>
      )}
    </Column>
  </Row>
);

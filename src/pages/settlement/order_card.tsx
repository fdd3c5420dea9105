import { getSettlementColor, type RespSettlementListData } from '#/api/settlement/settlement';
import { hkString, t } from '#/base/texts';
import type { PagedList } from '#/state';
import { Amount, RecordCard, Row, Tag, Text } from '#/ui';

interface OrderCardProps {
  readonly of: Pick<PagedList<RespSettlementListData, unknown>, 'ticks'>;
  readonly order: RespSettlementListData;
}

/** A sale whose money can be settled, or has been. */
export const OrderCard = ({ of: orders, order }: OrderCardProps) => (
  <RecordCard
    of={orders}
    row={order}
    title={
      <Row gap={8}>
        <Text size={15} bold>
          {hkString(order.lx)}
        </Text>
        <Tag tone={getSettlementColor(order)}>{hkString(order.zttxt)}</Tag>
      </Row>
    }
    state={<Amount value={order.zqian} />}
    facts={[
      { name: t('时间'), value: order.sj, wide: true },
      { name: t('说明'), value: hkString(order.ddsm), wide: true },
    ]}
  />
);

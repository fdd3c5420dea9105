import { orderType, type SettlementOrder, type SettlementOverview } from '#/api/settlement/settlement';
import { t, tServer } from '#/base/i18n';
import type { Choice } from '#/base/record';
import type { PagedList } from '#/state';
import { Amount, RecordCard } from '#/ui';

const TONES: Readonly<Record<string, 'link' | 'content'>> = {
  待手动结算: 'link',
  待推送汉罗: 'link',
  暂不可结算: 'content',
};
/** Returns the colour for the state of an order. A state that isn't in `TONES` gets the colour of settled orders. */
const orderTone = ({ zttxt }: Pick<SettlementOrder, 'zttxt'>) => TONES[zttxt] ?? 'success';

interface OrderCardProps {
  readonly of: Pick<PagedList<SettlementOrder, unknown>, 'selection'>;
  readonly order: SettlementOrder;
}

/** An order whose money can be paid out, or was paid out. */
export const OrderCard = ({ of: orders, order }: OrderCardProps) => (
  <RecordCard
    of={orders}
    row={order}
    title={tServer(order.lx)}
    tag={{ text: tServer(order.zttxt), tone: orderTone(order) }}
    state={<Amount value={order.zqian} />}
    facts={[
      { name: t('时间'), value: order.sj, wide: true },
      { name: t('说明'), value: tServer(order.ddsm), wide: true },
    ]}
  />
);

/**
 * Returns the order types for a filter. The app translates the types that it knows. The others have the server's label.
 */
export const orderTypes = ({ jsddlx }: Pick<SettlementOverview, 'jsddlx'>): readonly Choice[] =>
  jsddlx
    .filter(({ value }) => value !== '' && value !== 'null')
    .map(({ value, label }) => ({
      value,
      label: orderType({ lx: value }) === 'unknown' ? tServer(label) : t(value),
    }));

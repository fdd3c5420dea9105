/*
 * Draws one order of the user as a list row, with a coloured state tag, a tap target and, when
 * expanded, its details. `backorderState` derives one state from the order, and two tables turn
 * this state into the tag's tone and the page that a tap opens. The remark and budget entries hand
 * the order back to the tab's logic, which asks the user and sends the change.
 */
import {
  type Backorder,
  type BackorderState,
  backorderState,
  canSetOfflineBudget,
  hasOfflineBudget,
} from '#/api/backorders/orders';
import { t, tServer } from '#/base/i18n';
import { open } from '#/navigation';
import { Amount, Button, DomainRow, Icon, Link, Tag, type TagTone } from '#/ui';
import { iconOffline, icRemarkEdit } from '#/ui/pictures';
import { auctionDetail } from '../auctions/routes';
import type { MyBackordersTabLogic } from './my_backorders_tab';
import { backorderDomains } from './routes';

/**
 * This record isn't partial, so a new `BackorderState` doesn't compile until it has a tone here.
 */
const TONES: Readonly<Record<BackorderState, TagTone>> = {
  orderIng: 'link',
  directlyObtained: 'success',
  biddingObtained: 'success',
  bidding: 'link',
  otherObtained: 'warning',
  biddingLost: 'error',
  hasBeenRedeemed: 'warning',
  grabFailed: 'error',
};
/**
 * Needs only `zt`, so it also accepts objects that aren't whole orders. An order without a known
 * state gets the neutral tone 'content'.
 */
export function backorderTone(order: Pick<Backorder, 'zt'>): TagTone {
  const state = backorderState(order);
  return state ? TONES[state] : 'content';
}

const openAuction = ({ ym }: Backorder) => open(auctionDetail, ym);

/**
 * Called when the user taps an order. The key is the state of the order. If a state is missing here, a tap does
 * nothing.
 */
const OPENS: Readonly<Partial<Record<BackorderState, (order: Backorder) => unknown>>> = {
  // The target takes a list of domains, hence the array with a single name.
  orderIng: ({ ym }) => open(backorderDomains, [ym]),
  biddingObtained: openAuction,
  bidding: openAuction,
  otherObtained: openAuction,
  biddingLost: openAuction,
};

interface MyBackorderRowProps {
  readonly order: Backorder;
  readonly logic: MyBackordersTabLogic;
  readonly expanded: boolean;
}

export function MyBackorderRow({ order, logic, expanded }: MyBackorderRowProps) {
  const { ym, zttxt, qian, qian1, sclx, sj, bz, scsj } = order;
  const status = backorderState(order);
  // Undefined if the state is unknown or has no entry. For example, `directlyObtained` has a green
  // tag but no entry, so `onTap` below is undefined too.
  const opens = status && OPENS[status];
  // The budget entry needs both the right of the user and an order that accepts a budget;
  // otherwise the list ends with `false` in its place.
  return (
    <DomainRow
      of={logic.orders}
      row={order}
      domain={ym}
      capitalL
      end={<Tag tone={backorderTone(order)}>{tServer(zttxt)}</Tag>}
      onTap={opens && (() => opens(order))}
      facts={
        expanded
          ? [
              { name: t('抢注价格'), value: <Amount value={qian} size={14} /> },
              { name: t('已冻结'), value: <Amount value={qian1} size={14} tone="title" /> },
              { name: t('删除类型'), value: tServer(sclx), wide: true },
              { name: t('预订时间'), value: sj, wide: true },
              {
                name: t('备注'),
                value: (
                  <Link onTap={() => logic.changeRemark(order)}>
                    {tServer(bz) || '--'} <Icon of={icRemarkEdit} size={14} />
                  </Link>
                ),
                wide: true,
              },
              { name: t('删除时间'), value: scsj, wide: true },
              logic.canOfflineBudget &&
                canSetOfflineBudget(order) && {
                  name: t('离线竞价预算'),
                  value: (
                    <Button variant="bare" label={t('离线竞价预算')} onTap={() => logic.changeBudget(order)}>
                      <Icon
                        of={iconOffline}
                        size={18}
                        color={hasOfflineBudget(order) ? 'var(--link)' : 'var(--help)'}
                      />
                    </Button>
                  ),
                  wide: true,
                },
            ]
          : []
      }
    />
  );
}

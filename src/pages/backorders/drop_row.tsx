/*
 * Draws a row of the market lists, with a star for the collection and a button or tag for the
 * state of the domain. `standing` turns a row into a number, and this number picks the label and
 * colour from one table and the tap handler from another, so both tables need the same keys. The
 * row keeps no state: a tap that changes something publishes on `dropsCollected` or calls
 * `drops.change`, and the list then supplies a new row.
 */
import {
  collectDrop,
  type Drop,
  getDropState,
  standing,
  uncollectDrop,
  withState,
} from '#/api/backorders/domains';
import { fromWords } from '#/base/filter/filter_params';
import { t, tServer } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { dropsCollected } from '#/base/topics';
import { domainOverviewLink } from '#/base/web_links';
import { open, openWebPage } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { requireSignIn } from '#/services/user';
import type { PagedList } from '#/state';
import { Amount, Button, Column, Icon, Row, showAnswer, Tag, Text, toast } from '#/ui';
import { iconStar, iconStarFill } from '#/ui/pictures';
import { DomainIcons } from '#/views/domain_header';
import { MarketRow } from '#/views/market_row';
import { auctionDetail } from '../auctions/routes';
import { entrustBuy } from '../broker/routes';
import { listingDetail } from '../market/routes';
import { batchRegister } from '../registration/routes';
import { backorderDomains, myBackordersSearch } from './routes';

type RightAction = readonly [title: string, tone: 'primary' | 'success' | 'error' | 'warning' | 'link'];

/** The text and colour of the button in a row. The key is the `standing` of the domain. */
const RIGHT_ACTIONS: Readonly<Record<number, RightAction>> = {
  [-2]: ['已预订', 'primary'],
  [-1]: ['GO', 'primary'],
  0: ['预订', 'primary'],
  1: ['未注册', 'success'],
  2: ['已注册', 'error'],
  3: ['出售中', 'warning'],
  4: ['竞价中', 'link'],
};

/**
 * A number outside the table gives an empty label, so the tag then has no text but the server's
 * message.
 */
export const rightAction = (row: Parameters<typeof standing>[0]): RightAction =>
  RIGHT_ACTIONS[standing(row)] ?? ['', 'primary'];

type Drops = PagedList<Drop, JsonObject>;

interface DropRowProps {
  readonly drop: Drop;
  readonly of: Drops;
  /**
   * `MarketRow` gets the list only if this is true. The buttons in the row get it either way.
   */
  readonly selectable?: boolean;
  readonly expanded: boolean;
}

/** A row of the market lists, with a domain that will soon be deleted or has been deleted. */
export function DropRow({ drop, of: drops, selectable, expanded }: DropRowProps) {
  const { ym, icon2, free, gj, cd, zcsj, scsj } = drop;
  return (
    <MarketRow
      row={drop}
      of={selectable ? drops : undefined}
      badges={
        <>
          <DomainIcons of={icon2} />
          {free === 1 && <Tag tone="error">{t('0元预订')}</Tag>}
        </>
      }
      price={
        <Text size={12} tone="subtitle">
          {t('估价')} <Amount value={gj} size={14} tone="error" />
        </Text>
      }
      expanded={expanded}
      facts={{ [t('域名长度')]: cd, [t('原注册时间')]: zcsj, [t('删除时间')]: scsj }}
      actions={
        <Column align="end">
          <Star of={drop} />
          <RightAction drop={drop} of={drops} />
        </Column>
      }
      onTap={() => openWebPage(domainOverviewLink(ym))}
    />
  );
}

/**
 * The star is drawn from `fav` and doesn't change by itself. After a successful request it
 * publishes the name, and a list that uses `followStars` then replaces the row. In a list without
 * that subscription the star would keep its old look.
 */
function Star({ of: { ym, fav } }: { readonly of: Drop }) {
  const isCollected = fav === 1;
  const turn = async () => {
    await requireSignIn();
    const send = isCollected ? uncollectDrop : collectDrop;
    const answer = await send.with({ loading: '加载中...' })(ym);
    // Any code but 1 counts as a failure: the answer is shown, nothing is published, and the star
    // stays as it is.
    if (answer.code !== 1) return showAnswer(answer);
    toast(isCollected ? t('取消收藏成功') : t('收藏成功'));
    if (!isCollected) trackEvent('domain_order_collect', { label: 'times' });
    dropsCollected.publish({ domains: [ym], collected: !isCollected });
  };
  return (
    <Button variant="bare" preventDoubleTap onTap={turn} label={isCollected ? t('取消收藏') : t('收藏')}>
      <Row padding={10}>
        <Icon
          of={isCollected ? iconStarFill : iconStar}
          size={20}
          color={isCollected ? 'var(--warning)' : 'var(--help)'}
        />
      </Row>
    </Button>
  );
}

type TapHandler = (drop: Drop, drops: Drops) => unknown;

/** Called when the user taps the button. The key is the `standing` of the domain. */
const TAP_HANDLERS: Readonly<Record<number, TapHandler>> = {
  // Opens the user's own orders with the domain as the search words.
  [-2]: ({ ym }) => open(myBackordersSearch, { type: 'myOrder', status: '0', params: fromWords(ym) }),
  [-1]: async (drop, drops) => {
    const status = await getDropState.with({ loading: '加载中...' })(drop);
    // The rows are read after the reply has come, so changes made to the list in the meantime are
    // kept. Replacing the row makes the button render again with the new state.
    drops.change((rows) => rows.map((row) => (row.ym === drop.ym ? withState(row, status) : row)));
  },
  // Opens the order page only if `ydzt` is 0. With another value the tap does nothing.
  0: ({ ym, ydzt }) => ydzt === 0 && open(backorderDomains, [ym]),
  1: ({ ym }) => open(batchRegister, { domains: [ym], isCartEnter: false }),
  2: ({ ym }) => open(entrustBuy, ym),
  3: ({ id }) => open(listingDetail, { data: id }),
  4: ({ id }) => open(auctionDetail, id),
};

/**
 * Shows a button until the server has sent the current state of the domain. After that, shows a tag with this state.
 * Both can be tapped.
 */
function RightAction({ drop, of: drops }: Pick<DropRowProps, 'drop' | 'of'>) {
  const { zt, code, msg } = drop;
  const [text, tone] = rightAction(drop);
  const title = t(text);
  // The standing is worked out again at the tap, and a number without a handler makes the tap do
  // nothing.
  const act = () => TAP_HANDLERS[standing(drop)]?.(drop, drops);
  // Both conditions are needed for the button: a `code` of 0 with a `zt` of 3, for example,
  // already gives a tag.
  if (code === 0 && (zt === 0 || zt === 1))
    return (
      <Button variant="plain" size="small" onTap={act}>
        {title}
      </Button>
    );
  // The server's message takes precedence over the label from the table, which is used when there
  // is no message. The colour comes from the table in both cases.
  return (
    <Tag tone={tone} onTap={act}>
      {tServer(msg) || title}
    </Tag>
  );
}

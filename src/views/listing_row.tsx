import { useContext } from 'preact/hooks';
import { isPriceGuaranteed } from '#/api/market/guarantee';
import { type Listing, takesOffers } from '#/api/market/listings';
import { t } from '#/base/i18n';
import { open, PageContext } from '#/navigation';
import { listingDetail } from '#/pages/market/routes';
import { shopHome } from '#/pages/shops/routes';
import { toggleFollowed } from '#/services/listing_sync';
import { requireSignIn } from '#/services/user';
import type { PagedList } from '#/state';
import { Amount, Button, Icon, Link, Row } from '#/ui';
import { icBaojia, iconHeart, iconHeartFill } from '#/ui/pictures';
import { MarketRow } from './market_row';

interface ListingRowProps {
  readonly item: Listing;
  /** The list that contains the row. With it, the row has a checkbox. */
  readonly of?: Pick<PagedList<Listing, unknown>, 'selection'>;
  /** Whether the row also shows the details. */
  readonly expanded?: boolean;
  /** Whether a tap on the seller's id opens the shop. Not set in the list of the shop itself. */
  readonly canOpenShop?: boolean;
  /** Whether the domain can still be bought and followed. */
  readonly showBuy?: boolean;
}

/** A domain with a fixed price, in a list of the market. */
export function ListingRow({ item, of, expanded, canOpenShop, showBuy }: ListingRowProps) {
  const { id, jg, cd, mjid, dpurl, dqsj } = item;
  const data = String(id);
  const openDetail = () => open(listingDetail, { data });
  return (
    <MarketRow
      row={item}
      of={of}
      onTap={openDetail}
      expanded={expanded}
      price={
        // A tap on the price opens the page to make an offer. Disabled if the seller takes no offers.
        <Button
          variant="bare"
          disabled={!takesOffers(item)}
          onTap={() => open(listingDetail, { data, kanjia: '1' })}
        >
          <Row gap={4}>
            <Amount value={jg} />
            {isPriceGuaranteed(item) && <Icon of={icBaojia} size={16} color="var(--warning)" />}
          </Row>
        </Button>
      }
      facts={{
        [t('域名长度')]: cd,
        [t('卖家ID')]: (
          <Link tone="primary" onTap={canOpenShop ? () => open(shopHome, { dpid: mjid, dpurl }) : undefined}>
            {mjid}
          </Link>
        ),
        [t('到期时间')]: dqsj,
      }}
      actions={
        <Row gap={2}>
          {showBuy && <Follow item={item} />}
          <Button variant="plain" size="small" onTap={openDetail}>
            {showBuy ? t('购买') : t('详情')}
          </Button>
        </Row>
      }
    />
  );
}

function Follow({ item }: Pick<ListingRowProps, 'item'>) {
  const page = useContext(PageContext);
  const follows = item.gz === 1;
  const turn = async () => {
    await requireSignIn();
    await toggleFollowed(page, item);
  };
  return (
    <Button variant="bare" preventDoubleTap onTap={turn} label={follows ? t('取消关注') : t('关注')}>
      <Row padding={10}>
        <Icon
          of={follows ? iconHeartFill : iconHeart}
          size={20}
          color={follows ? 'var(--error)' : 'var(--help)'}
        />
      </Row>
    </Button>
  );
}

import type { ComponentChildren } from 'preact';
import { hasBaojia } from '#/api/market/guarantee';
import {
  addOnePriceFollow,
  cancelOnePriceFollow,
  isCanKanjia,
  type OnePriceData,
} from '#/api/market/listings';
import { t } from '#/base/texts';
import { domainSynthesizeInfoLink } from '#/base/web_links';
import { open, toWeb } from '#/navigation';
import { dpDetail } from '#/pages/market/routes';
import { shopHome } from '#/pages/shops/routes';
import { checkUserIsLogin } from '#/services/user';
import type { PagedList } from '#/state';
import {
  Amount,
  Button,
  Column,
  DomainName,
  Link,
  ListRow,
  Picture,
  Row,
  Text,
  toast,
  useShort,
  YmIcon,
} from '#/ui';
import { icBaojia, iconHeart, iconHeartFill } from '#/ui/pictures';

interface ListingRowProps {
  readonly item: OnePriceData;
  /** Its list: with it, the listing can be ticked. */
  readonly of?: Pick<PagedList<OnePriceData, unknown>, 'ticks'>;
  /** Shows the details too. */
  readonly expanded?: boolean;
  /** The seller's id leads to the shop. */
  readonly canOpenShop?: boolean;
  /** It can still be bought, and followed. */
  readonly showBuy?: boolean;
  /** Gets the listing as it is after the user has followed it, or no longer does. */
  readonly onCollectChanged?: (item: OnePriceData) => unknown;
}

/** A domain on sale at a fixed price, in a list of the market. */
export function ListingRow(props: ListingRowProps) {
  const { item, of: list, expanded } = props;
  const short = useShort();
  const { id, ym, jg, jj_icon2 } = item;
  const data = String(id);
  const openDetail = () => open(dpDetail, { data });
  return (
    <ListRow of={list} row={item} name={ym} onTap={openDetail}>
      <Column gap={8}>
        <Row gap={8}>
          <Row gap={4} grow>
            <DomainName name={ym} capitalL selectable />
            {jj_icon2.map((name) => {
              const icon = YmIcon.get(name);
              return icon && <Picture key={name} of={icon} size={18} />;
            })}
          </Row>
          {/* Where no offer can be made, a tap on the price does nothing. */}
          <Button
            look="bare"
            disabled={!isCanKanjia(item)}
            onTap={() => open(dpDetail, { data, kanjia: '1' })}
          >
            <Row gap={4}>
              <Amount value={jg} />
              {hasBaojia(item) && <Picture of={icBaojia} size={16} color="var(--warning)" />}
            </Row>
          </Button>
        </Row>
        {expanded && !short && <Details {...props} onOpen={openDetail} />}
      </Column>
    </ListRow>
  );
}

interface DetailsProps extends ListingRowProps {
  readonly onOpen: () => unknown;
}

function Details({ item, canOpenShop, showBuy, onCollectChanged, onOpen }: DetailsProps) {
  const { ym, cd, mjid, dpurl, dqsj, gz } = item;
  const note = item.jj.trim();
  const follows = gz === 1;

  const follow = async () => {
    await checkUserIsLogin();
    const id = String(item.id);
    await (follows ? cancelOnePriceFollow(id) : addOnePriceFollow(id));
    toast(follows ? t('取消关注成功') : t('关注成功'));
    await onCollectChanged?.({ ...item, gz: follows ? 0 : 1 });
  };
  return (
    <Row gap={12} align="end">
      <Column gap={2} grow>
        <Text size={13} tone="content" short>
          {note ? <Link onTap={() => toWeb(domainSynthesizeInfoLink(ym))}>{note}</Link> : '--'}
        </Text>
        <Fact name={t('域名长度')}>{cd}</Fact>
        <Fact name={t('卖家ID')}>
          {canOpenShop ? (
            <Link tone="primary" onTap={() => open(shopHome, { dpid: mjid, dpurl })}>
              {mjid}
            </Link>
          ) : (
            <Text size={13} tone="primary">
              {mjid}
            </Text>
          )}
        </Fact>
        <Fact name={t('到期时间')}>{dqsj}</Fact>
      </Column>
      <Row gap={2}>
        {showBuy && (
          <Button look="bare" onTap={follow} label={follows ? t('取消关注') : t('关注')}>
            <Row pad={10}>
              <Picture
                of={follows ? iconHeartFill : iconHeart}
                size={20}
                color={follows ? 'var(--error)' : 'var(--help)'}
              />
            </Row>
          </Button>
        )}
        <Button look="plain" size="small" onTap={onOpen}>
          {showBuy ? t('购买') : t('详情')}
        </Button>
      </Row>
    </Row>
  );
}

const Fact = ({ name, children }: { readonly name: string; readonly children: ComponentChildren }) => (
  <Text size={13} tone="subtitle" face="figures">
    {name}：{children}
  </Text>
);

/*
 * Renders a shop as one long list: the shop's front is the header, the sort menu and the filter
 * button stick below it, and the listings follow as rows with a batch action. Taps go to the logic
 * or open another page, and the changed state renders the affected parts again. Whether rows are
 * expanded is kept in the shared `expandedRows`, not in the logic of this page. The front and the
 * bookmark button each handle a shop that is still loading or has no details.
 */
import type { Shop } from '#/api/shops/shops';
import { t } from '#/base/i18n';
import { open, page } from '#/navigation';
import { expandedRows } from '#/services/expanded_rows';
import {
  Button,
  ExpandRowsToggle,
  Icon,
  Image,
  List,
  ListHeader,
  Page,
  ReservedSpace,
  Row,
  ShopBackground,
  ShopFront,
  ShopFrontSkeleton,
  SortMenu,
  useAutoLoad,
} from '#/ui';
import { iconDropDown, iconHeart, iconHeartFill } from '#/ui/pictures';
import { ListingRow } from '#/views/listing_row';
import { ticketAdd } from '../help/routes';
import { listingDetail } from '../market/routes';
import { ORDERS, ShopHomeLogic } from './shop_home_logic';

interface LogicProps {
  readonly logic: ShopHomeLogic;
}

export default page(ShopHomeLogic, function ShopHomePage({ logic }) {
  const { shop, listings } = logic;
  useAutoLoad(shop, 'silent');
  return (
    <Page title={t('店铺详情')} light background={<ShopBackground />} end={<Collect logic={logic} />}>
      <List
        kind="rows"
        of={listings}
        header={
          <ReservedSpace of={shop} name="shop" defaultHeight={266}>
            <Front logic={logic} />
          </ReservedSpace>
        }
        sticky={
          <ListHeader of={listings}>
            <SortMenu of={ORDERS} chosen={logic.order} onChoose={(order) => logic.sort(order)} />
            <Button variant="bare" onTap={() => logic.search()}>
              <Row gap={4}>
                {t('筛选')}
                <Icon of={iconDropDown} size={12} />
              </Row>
            </Button>
          </ListHeader>
        }
        row={(item) => <ListingRow item={item} of={listings} expanded={expandedRows.isOn} showBuy />}
        batch={{
          text: t('批量操作'),
          emptyText: t('请至少选择一条数据'),
          onTap: (selected) => logic.chooseOperation(selected),
        }}
      />
      <ExpandRowsToggle open={expandedRows.isOn} onTap={() => (expandedRows.isOn = !expandedRows.isOn)} />
    </Page>
  );
});

function Collect({ logic }: LogicProps) {
  // Undefined while the shop loads and null if the seller is hidden. In both cases there is
  // nothing to collect, so the button is left out.
  const shop = logic.shop.value?.data;
  if (!shop) return null;
  // The same test as in `toggleCollect`, so icon and label agree with what a tap will do.
  const collects = shop.sc === 1;
  return (
    <Button
      variant="bare"
      preventDoubleTap
      label={collects ? t('取消收藏') : t('收藏')}
      onTap={() => logic.toggleCollect()}
    >
      <Icon
        of={collects ? iconHeartFill : iconHeart}
        size={20}
        color={collects ? 'var(--error)' : 'var(--white)'}
      />
    </Button>
  );
}

function Front({ logic }: LogicProps) {
  const { value, failed } = logic.shop;
  // The skeleton stands only for a first load. If a later refresh fails, the old value is still
  // there and stays visible.
  if (!value && !failed) return <ShopFrontSkeleton />;
  // After a failed first load, or for a hidden seller, `shop` is empty and the header shows
  // nothing. The list below it renders independently of that.
  const { data: shop, tj } = value ?? {};
  if (!shop) return null;
  // A shop with a non-empty `qq` gets no facts at all. The entries of `tj` are reduced to the id,
  // the domain and the price that the front displays.
  return (
    <ShopFront
      name={shop.dpmc}
      logo={shop.dplogo}
      company={shop.lx === 2}
      since={shop.sj}
      onReport={() => open(ticketAdd)}
      facts={shop.qq ? [] : factsOf(shop)}
      picks={(tj ?? []).map(({ id, ym, qian }) => ({ id, domain: ym, price: qian }))}
      onPick={(data) => open(listingDetail, { data })}
    />
  );
}

/**
 * Returns the seller's credit score and level, unless they are hidden, and for how many days the shop has been open.
 */
function factsOf({ dpycsz, m_xinyong, xyimg, kztxt }: Shop) {
  const hidden = t('已隐藏');
  // One flag hides both the score and the level. The days don't depend on it, because `kztxt`
  // itself says whether they are hidden.
  const isHidden = dpycsz.mjxy;
  // An empty score is shown as 0. The days are the first run of digits in `kztxt`: a text with
  // "120" in it gives "120", the text "已隐藏" gives the translated word for hidden, and any other
  // text without digits gives an empty value.
  return [
    { name: t('信用'), value: isHidden ? hidden : `${m_xinyong || '0'}${t('分')}` },
    {
      name: t('等级'),
      value: isHidden ? hidden : xyimg.map((src, place) => <Image key={place} src={src} size={16} />),
    },
    { name: t('开张天数'), value: /\d+/.exec(kztxt)?.[0] ?? (kztxt === '已隐藏' ? hidden : '') },
  ];
}

/*
 * Shows two rankings of shops in tabs, both taken from a single reply. One resource loads the
 * reply, and the two lists only read their part of it, so changing tabs needs no request. The
 * month in the introduction also comes from the reply, with the previous month in China as a
 * substitute until it is there. A tap on a row opens that shop.
 */
import { getShopRankings, type RankedShop } from '#/api/shops/shops';
import { nowInChina } from '#/base/dates';
import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { open, page, PageLogic } from '#/navigation';
import { PagedList, Resource, state } from '#/state';
import {
  Button,
  Column,
  Icon,
  Image,
  List,
  ListRow,
  Page,
  RankBadge,
  ResourceView,
  Row,
  TabPanels,
  Text,
} from '#/ui';
import { icDefaultShopLogo, iconMinArrowRight, ykjBgRanking, ykjIconRankingImg } from '#/ui/pictures';
import { shopHome, shopSetting } from './routes';

export class ShopRankingLogic extends PageLogic {
  /**
   * The index of the open tab. It selects from `TITLES` and from `lists` alike.
   */
  @state accessor chosen = 0;
  readonly ranking = new Resource({ load: getShopRankings });
  /** Two rankings of shops: by number of sales (`xsl`), and by turnover (`xse`). */
  readonly lists = (['xsl', 'xse'] as const).map(
    (name) => new PagedList({ rows: () => this.ranking.value?.[name] ?? [], key: ({ uid }) => uid }),
  );
}

/**
 * In the order of `lists`: the first title belongs to `xsl`, the second to `xse`. Titles and lists
 * are matched by index alone, so a change to one needs the same change to the other.
 */
const TITLES = ['V-TOP', 'S-TOP'];

/** Shows the shops with the most sales in the last month. */
export default page(ShopRankingLogic, function ShopRankingPage({ logic }) {
  const { ranking, lists } = logic;
  // Before the ranking has loaded, the empty string makes `monthOf` fall back to the previous
  // month.
  const month = monthOf(ranking.value?.date ?? '');
  // The place of a row is found by looking up the shop object itself in `rows`. This works as long
  // as the row receives the same object that the list holds; a copy would give -1.
  return (
    <Page
      title={t('一口价排行榜')}
      background={<Icon of={ykjBgRanking} size="full" />}
      bottom={
        <Button wide onTap={() => open(shopSetting)}>
          {t('进入我的店铺')}
        </Button>
      }
    >
      <Row gap={16} padding={[8, 16]}>
        <Column grow>
          <Text size={12} lineHeight={20} tone="subtitle">
            {t('显示数据：根据上月份({month})的总销售额/销售量进行排行，排行榜每月更新', { month })}
          </Text>
        </Column>
        <Icon of={ykjIconRankingImg} size={[108, 90]} />
      </Row>
      <ResourceView of={ranking} noPull>
        {() => (
          <TabPanels
            titles={TITLES}
            chosen={logic.chosen}
            onChoose={(at) => (logic.chosen = at)}
            panel={(at) => (
              <List
                kind="rows"
                of={lists[at]!}
                row={(shop) => <RankedShopRow shop={shop} place={lists[at]!.rows.indexOf(shop)} />}
              />
            )}
          />
        )}
      </ResourceView>
    </Page>
  );
});

/** Converts "2026-03" to "2026年3月". If `date` contains no month, returns the previous month. */
function monthOf(date: string, now = nowInChina()): string {
  // Months count from 0, and `Date` accepts -1 as December of the year before. In January 2026
  // this gives December 2025, so the turn of the year needs no special case.
  const last = new Date(now.getFullYear(), now.getMonth() - 1);
  // Without a match both defaults apply. With "2026-03" the parts are the strings "2026" and "03",
  // and `Number` below turns "03" into 3. Since the separator is optional, "202603" gives the same
  // result.
  const [, year = last.getFullYear(), month = last.getMonth() + 1] = /(\d{4})\D*(\d{1,2})/.exec(date) ?? [];
  return t('{year}年{month}月', { year, month: Number(month) });
}

interface RankedShopRowProps {
  readonly shop: RankedShop;
  /** The position in the ranking, from 0. */
  readonly place: number;
}

/**
 * `uid` opens the shop, while `ssid` is only the ID shown to the user. The two aren't
 * interchangeable.
 */
function RankedShopRow({ shop: { uid, ssid, dpmc, dplogo }, place }: RankedShopRowProps) {
  // Used both while the picture loads and if it can't be shown. An empty `dplogo` stays empty
  // instead of becoming the bare image address.
  const logo = <Icon of={icDefaultShopLogo} size={40} />;
  return (
    <ListRow row={uid} name={dpmc} onTap={() => open(shopHome, { dpid: uid })}>
      <Row gap={12}>
        <RankBadge at={place} />
        <Image
          src={dplogo && settings.IMAGE_URL + dplogo}
          size={40}
          round
          placeholder={logo}
          fallback={logo}
        />
        <Column grow>
          <Text size={15} bold ellipsis>
            {dpmc || '-'}
          </Text>
          <Text size={12} tone="subtitle" font="figures" ellipsis>
            ID: {ssid}
          </Text>
        </Column>
        <Icon of={iconMinArrowRight} size={18} />
      </Row>
    </ListRow>
  );
}

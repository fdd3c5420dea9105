/*
 * Shows the discover tab as two cards of rows, one for trading sections in the app and one for web
 * pages. The rows come from constant tables, and the page component maps over them and translates
 * their texts while rendering. The tap handlers are wrapped in withTracking once, when the module
 * loads, but they open their targets only on a tap. The page logic registers a refresh of the user
 * for when the tab is visible.
 */
import { t } from '#/base/i18n';
import { domainOverviewLink, pointsShopLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { withTracking } from '#/services/analytics';
import { user } from '#/services/user';
import { Card, FormRow, Page } from '#/ui';
import {
  discoverIconBid,
  discoverIconBroker,
  discoverIconIntegral,
  discoverIconPrice,
  discoverIconRush,
  discoverIconSearch,
  icAddRound,
} from '#/ui/pictures';
import { auctionMarket } from '../auctions/routes';
import { backorderMarket } from '../backorders/routes';
import { domainBroker } from '../broker/routes';
import { fixedPriceMarket } from '../market/routes';
import { AddMenu } from './add_menu';

interface Cell {
  readonly text: string;
  readonly icon: string;
  readonly onTap: () => unknown;
}

const TRADES: readonly Cell[] = [
  { text: '抢注域名', icon: discoverIconRush, onTap: withTracking('p9', () => open(backorderMarket)) },
  { text: '域名竞价', icon: discoverIconBid, onTap: withTracking('p10', () => open(auctionMarket)) },
  { text: '一口价', icon: discoverIconPrice, onTap: withTracking('p11', () => open(fixedPriceMarket)) },
  { text: '域名经纪', icon: discoverIconBroker, onTap: withTracking('p12', () => open(domainBroker)) },
];
/**
 * Both links, and the title of the first page, are computed inside the handlers, so they use the
 * language and settings at the time of the tap.
 */
const WEB_PAGES: readonly Cell[] = [
  {
    text: '积分集市',
    icon: discoverIconIntegral,
    onTap: withTracking('p14', () => openWebPage(pointsShopLink(), { title: t('积分集市') })),
  },
  {
    text: '域名综合查询',
    icon: discoverIconSearch,
    onTap: withTracking('p15', () => openWebPage(domainOverviewLink())),
  },
];

class DiscoverLogic extends PageLogic {
  override onOpen(): void {
    this.onVisible(() => user.refresh()); // shows the reminders, as the other tabs do
  }
}

/**
 * The first text of a table is also the key of its card, so no table may be empty and the first
 * texts must differ.
 */
export default page(DiscoverLogic, function DiscoverPage() {
  return (
    <Page title={t('发现')} end={<AddMenu picture={icAddRound} />}>
      {[TRADES, WEB_PAGES].map((cells) => (
        <Card key={cells[0]!.text}>
          {cells.map(({ text, icon, onTap }) => (
            <FormRow key={text} picture={icon} onTap={onTap}>
              {t(text)}
            </FormRow>
          ))}
        </Card>
      ))}
    </Page>
  );
});

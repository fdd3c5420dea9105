import { domainSynthesizeInfoLink, integralMarketLink } from '#/base/links';
import { t } from '#/base/texts';
import { open, page, PageLogic, toWeb } from '#/navigation';
import { type TraceEventKey, traceEvent } from '#/services/trace_utils';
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
import { AddMenu } from '#/views/add_menu';
import { domainBroker } from '../domain/routes';
import { dbMainList } from '../domain_bidding/routes';
import { dpMainList } from '../domain_price/routes';
import { drMainList } from '../domain_rush/routes';

interface Cell {
  readonly text: string;
  readonly icon: string;
  readonly event: TraceEventKey;
  readonly show: () => unknown;
}

const TRADES: readonly Cell[] = [
  { text: '抢注域名', icon: discoverIconRush, event: 'p9', show: () => open(drMainList) },
  { text: '域名竞价', icon: discoverIconBid, event: 'p10', show: () => open(dbMainList) },
  { text: '一口价', icon: discoverIconPrice, event: 'p11', show: () => open(dpMainList) },
  { text: '域名经纪', icon: discoverIconBroker, event: 'p12', show: () => open(domainBroker) },
];
const WEB_PAGES: readonly Cell[] = [
  {
    text: '积分集市',
    icon: discoverIconIntegral,
    event: 'p14',
    show: () => toWeb(integralMarketLink(), { title: t('积分集市') }),
  },
  {
    text: '域名综合查询',
    icon: discoverIconSearch,
    event: 'p15',
    show: () => toWeb(domainSynthesizeInfoLink()),
  },
];

class DiscoverLogic extends PageLogic {
  onCellTap({ event, show }: Cell): unknown {
    traceEvent(event);
    return show();
  }
}

export default page(DiscoverLogic, function DiscoverPage({ logic }) {
  return (
    <Page title={t('发现')} end={<AddMenu picture={icAddRound} />}>
      {[TRADES, WEB_PAGES].map((cells) => (
        <Card key={cells[0]!.text}>
          {cells.map((cell) => (
            <FormRow key={cell.text} picture={cell.icon} onTap={() => logic.onCellTap(cell)}>
              {t(cell.text)}
            </FormRow>
          ))}
        </Card>
      ))}
    </Page>
  );
});

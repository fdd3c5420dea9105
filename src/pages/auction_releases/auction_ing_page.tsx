import {
  cbPrice,
  currentPrice,
  type DomainPmProcessListData,
  endTime,
  getDomainPmAuctionIngList,
  hasCbPrice,
  hasCurrentPrice,
  isShowLowSavePrice,
  statusColor,
  statusText,
} from '#/api/auction_releases/releases';
import { t } from '#/base/texts';
import { NotifyDomainAuctionIngListEvent } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { Amount, RecordCard } from '#/ui';
import { biddingDetail } from '../auctions/routes';
import { batchExport } from '../portfolio/routes';
import { namesOf, priceFacts, ReleaseList } from './release_list';
import { releaseRules } from './release_rules';
import { auctionReleaseLowerSavePrice } from './routes';

export class AuctionReleaseAuctionIngLogic extends PageLogic {
  readonly releases = new PagedList({
    load: getDomainPmAuctionIngList,
    key: ({ id }) => id,
    query: {},
    reloadOn: [NotifyDomainAuctionIngListEvent],
  });
}

/** Whose auctions are running. */
export default page(AuctionReleaseAuctionIngLogic, function AuctionReleaseAuctionIngPage({ logic }) {
  const { releases } = logic;
  return (
    <ReleaseList
      title={t('拍卖中的域名')}
      rules={{ title: t('常见问题'), text: releaseRules() }}
      tip={t('竞价期间，大客户仅有一次降低保留价的特权，请谨慎使用。')}
      of={releases}
      row={(release) => <AuctionReleaseAuctionIngItemWidget of={releases} release={release} />}
      operates={{
        降保留价: (chosen) => open(auctionReleaseLowerSavePrice, chosen),
        批量导出: (chosen) => open(batchExport, namesOf(chosen)),
      }}
    />
  );
});

interface ItemProps {
  readonly of: AuctionReleaseAuctionIngLogic['releases'];
  readonly release: DomainPmProcessListData;
}

function AuctionReleaseAuctionIngItemWidget({ of: releases, release }: ItemProps) {
  const yuan = (isKnown: boolean, price: string) =>
    isKnown ? <Amount value={price} size={13} tone="title" /> : '--';
  return (
    <RecordCard
      of={releases}
      row={release}
      domain={release.ym}
      state={{ text: t(statusText(release)), tone: statusColor(release) }}
      onTap={() => open(biddingDetail, release.jjid)}
      facts={[
        ...priceFacts(release),
        { name: t('当前拍卖价格'), value: yuan(hasCurrentPrice(release), currentPrice(release)) },
        { name: t('预计实收金额'), value: yuan(hasCbPrice(release), cbPrice(release)), wide: true },
        { name: t('结束时间'), value: t(endTime(release)), wide: true },
      ]}
      actions={[
        isShowLowSavePrice(release) && {
          text: t('降价'),
          onTap: () => open(auctionReleaseLowerSavePrice, [release]),
        },
      ]}
    />
  );
}

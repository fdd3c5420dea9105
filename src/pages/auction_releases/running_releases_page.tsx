import {
  canLowerReservePrice,
  endTime,
  getRunningReleases,
  isOpenEnd,
  type Release,
} from '#/api/auction_releases/releases';
import { t } from '#/base/i18n';
import { runningReleasesChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { RecordCard } from '#/ui';
import { auctionDetail } from '../auctions/routes';
import { batchExport } from '../portfolio/routes';
import { amountIfKnown, namesOf, priceFacts, ReleaseList } from './release_list';
import { releaseRules } from './release_rules';
import { lowerReservePrice } from './routes';

type ReservePriceState = readonly [text: string, tone: 'content' | 'warning' | 'error'];
const WAITING: ReservePriceState = ['等待系统处理', 'content'];
const RESERVE_PRICE: Readonly<Record<number, ReservePriceState>> = {
  1: ['已过保留价', 'warning'],
  2: WAITING,
};

export const reservePriceState = (row: Pick<Release, 'jssj' | 'bljok'>): ReservePriceState =>
  isOpenEnd(row) ? WAITING : (RESERVE_PRICE[row.bljok] ?? ['未过保留价', 'error']);

export class RunningReleasesLogic extends PageLogic {
  readonly releases = new PagedList({
    load: getRunningReleases,
    key: ({ id }) => id,
    query: {},
    reloadOn: [runningReleasesChanged],
  });
}

/** Lists the releases whose auctions are running. */
export default page(RunningReleasesLogic, function RunningReleasesPage({ logic }) {
  const { releases } = logic;
  return (
    <ReleaseList
      title={t('拍卖中的域名')}
      rules={{ title: t('常见问题'), text: releaseRules() }}
      tip={t('竞价期间，大客户仅有一次降低保留价的特权，请谨慎使用。')}
      of={releases}
      row={(release) => <RunningReleaseCard of={releases} release={release} />}
      operations={{
        降保留价: (selected) => open(lowerReservePrice, selected),
        批量导出: (selected) => open(batchExport, namesOf(selected)),
      }}
    />
  );
});

interface ItemProps {
  readonly of: RunningReleasesLogic['releases'];
  readonly release: Release;
}

function RunningReleaseCard({ of: releases, release }: ItemProps) {
  const [text, tone] = reservePriceState(release);
  return (
    <RecordCard
      of={releases}
      row={release}
      domain={release.ym}
      state={{ text: t(text), tone }}
      onTap={() => open(auctionDetail, release.jjid)}
      facts={[
        ...priceFacts(release),
        { name: t('当前拍卖价格'), value: amountIfKnown(release.qian) },
        { name: t('预计实收金额'), value: amountIfKnown(release.cbqian), wide: true },
        { name: t('结束时间'), value: t(endTime(release)), wide: true },
      ]}
      actions={[
        canLowerReservePrice(release) && {
          text: t('降价'),
          onTap: () => open(lowerReservePrice, [release]),
        },
      ]}
    />
  );
}

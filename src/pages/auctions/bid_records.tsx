import type { BidRecord } from '#/api/auctions/auctions';
import { t, tServer } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { openWebPage } from '#/navigation';
import { Refused } from '#/network/request';
import { user } from '#/services/user';
import { Amount, Column, EmptyState, Link, Row, Tag, Text } from '#/ui';
import { imgNoData } from '#/ui/pictures';
import type { AuctionDetailLogic } from './auction_detail_logic';

/**
 * The bids are numbered downwards: of 25 bids, the highest has the number 25, and the next ones have 24 and 23. If
 * there are fewer than 10 bids, the highest still has the number 10.
 */
const FIRST = 10;

/** Lists the bids of an auction, the highest first. */
export function BidRecords({ logic: { records } }: { readonly logic: AuctionDetailLogic }) {
  const { value, failure } = records;
  const bids = failure instanceof Refused ? [] : (value?.data ?? []);
  if (!user.isSignedIn) return <None why={t('查看出价记录，请先登录本站会员')} />;
  if (bids.length === 0) return <None why={tServer(failure?.message || value?.msg || '') || t('暂无数据')} />;
  return (
    <>
      {bids.map((bid, place) => (
        <BidRecordRow
          key={place}
          bid={bid}
          number={Math.max(FIRST, bids.length) - place}
          leads={place === 0}
        />
      ))}
    </>
  );
}

const None = ({ why }: { readonly why: string }) => <EmptyState picture={imgNoData} title={why} />;

interface BidRecordRowProps {
  readonly bid: BidRecord;
  readonly number: number;
  readonly leads: boolean;
}

const BidRecordRow = ({ bid: { uid, qian, sj, dl }, number, leads }: BidRecordRowProps) => (
  <Row gap={12} padding={[10, 16]} align="start">
    <Text font="figures" bold>
      {number}
    </Text>
    <Column gap={2} grow>
      <Row gap={6}>
        {uid.includes('您') && <Tag tone="warning">{t('我')}</Tag>}
        <Text ellipsis>
          {t('出价者')}：{uid}
        </Text>
        <Tag tone={leads ? 'success' : 'error'}>{leads ? t('领先') : t('落后')}</Tag>
      </Row>
      <Text size={12} tone="subtitle" font="figures">
        {t('出价时间')}：{sj}
      </Text>
    </Column>
    <Column gap={2} align="end">
      <Amount value={qian} unit="元" tone="error" />
      {dl === 1 && (
        <Text size={12}>
          <Link onTap={() => openWebPage(webLink('entrustBidLink'))}>{t('代理出价')}</Link>
        </Text>
      )}
    </Column>
  </Row>
);

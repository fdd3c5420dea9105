import type { Auction } from '#/api/auctions/auctions';
import { t, tServer } from '#/base/i18n';
import { open } from '#/navigation';
import type { PagedList } from '#/state';
import { Amount, Button, Text } from '#/ui';
import { MarketRow } from '#/views/market_row';
import { auctionDetail } from './routes';

interface AuctionRowProps {
  readonly auction: Auction;
  /** The list that contains the auction. If undefined, the row can't be selected. */
  readonly of?: Pick<PagedList<Auction, unknown>, 'selection'>;
  readonly expanded: boolean;
}

/** An auction in the lists that show the auctions of all users. */
export function AuctionRow({ auction, of, expanded }: AuctionRowProps) {
  const { id, qian, cd, jssj, sysj } = auction;
  const show = () => open(auctionDetail, id);
  return (
    <MarketRow
      row={auction}
      of={of}
      price={<Amount value={qian} tone="error" />}
      expanded={expanded}
      facts={{
        [t('域名长度')]: cd,
        [t('过期时间')]: jssj,
        [t('剩余时间')]: <TimeLeft of={tServer(sysj)} />,
      }}
      actions={
        <Button variant="plain" size="small" onTap={show}>
          {t('出价')}
        </Button>
      }
      onTap={show}
    />
  );
}

/** Shows a time such as "3天5小时" with coloured numbers. */
const TimeLeft = ({ of: words }: { readonly of: string }) => (
  <>
    {words.split(/(\d+)/).map((part, at) =>
      at % 2 === 1 ? (
        <Text key={at} size={13} tone="primary">
          {part}
        </Text>
      ) : (
        part
      ),
    )}
  </>
);

import { offlineBidState } from '#/api/auctions/auctions';
import { type MyAuction, outcomeText } from '#/api/bids/bids';
import { t, tServer } from '#/base/i18n';
import { amountText, isAtLeast, parseAmount } from '#/base/money';
import { open } from '#/navigation';
import { user } from '#/services/user';
import {
  Amount,
  AmountInput,
  Button,
  DomainRow,
  escapeHtml,
  HelpButton,
  htmlToText,
  Icon,
  Row,
  showActionSheet,
  showAlert,
  Tag,
  type TagTone,
  Text,
  useCompact,
} from '#/ui';
import { iconFlag, iconOffline } from '#/ui/pictures';
import { auctionDetail } from '../auctions/routes';
import type { MyBidsTabLogic } from './my_bids_tab';
import { suggestBudget } from './offline_bid_lines';
import { offlineBidCheck } from './routes';

interface RunningProps {
  readonly auction: MyAuction;
  readonly logic: MyBidsTabLogic;
}

/** A running auction in which the user takes part. A selected row has a field for the next bid. */
export function RunningAuctionRow({ auction, logic }: RunningProps) {
  const { id, ym, iflx, qian, dqian, dlqian, lxuid_sc2, dl_ts, tc_ts, wbqian, wbqianzt, sj_qian } = auction;
  const short = useCompact();
  const leads = iflx === 1;
  const frozen = parseAmount(dqian);
  const isFrozen = leads && isAtLeast(frozen, 1);
  return (
    <DomainRow
      of={logic.auctions}
      row={auction}
      domain={ym}
      end={<End of={auction} tone={leads ? 'success' : 'error'} text={leads ? t('领先') : t('落后')} />}
      onTap={() => open(auctionDetail, id)}
      facts={[
        {
          name: t('领先价格'),
          value: (
            <>
              <Amount value={qian} size={14} tone="warning-text" />
              {isFrozen && ` (${amountText(frozen)}) `}
              {isFrozen && <Tag tone="success">{t('已冻结')}</Tag>}
            </>
          ),
        },
        { name: t('剩余'), value: tServer(auction.shengsj_sc) },
        iflx === 0 && { name: t('领先人ID'), value: htmlToText(lxuid_sc2) },
        (dl_ts || tc_ts) !== '' && {
          name: t('外部/实付'),
          value: (
            <>
              <Text size={13} tone={wbqianzt === 1 ? 'error' : undefined}>
                {amountText(wbqian)}
              </Text>
              /{amountText(sj_qian)}
            </>
          ),
        },
        isAtLeast(parseAmount(dlqian), 1) && {
          name: t('代理价'),
          value: <Amount value={dlqian} size={13} tone="title" />,
        },
        user.isAgent && { name: t('离线竞价'), value: <Offline of={auction} /> },
      ]}
    >
      {logic.auctions.selection.has(auction) && !short && (
        <AmountInput
          value={logic.amountOf(auction)}
          onInput={(amount) => logic.type(amount, auction)}
          onStep={(more) => logic.stepAmount(auction, more)}
        />
      )}
    </DomainRow>
  );
}

interface EndProps {
  readonly of: MyAuction;
  readonly tone?: TagTone;
  readonly text: string;
}

/** Shows the state of the auction, and a flag if the user follows it. */
const End = ({ of: { gz }, tone, text }: EndProps) => (
  <Row gap={6} align="baseline">
    {gz === 1 && <Icon of={iconFlag} size={14} color="var(--error)" />}
    <Tag tone={tone}>{text}</Tag>
  </Row>
);

const COLORS = { running: 'var(--link)', closed: 'var(--error)', unOpen: 'var(--help)' };

/**
 * Shows whether the server bids while the user is away. The first button changes this setting, and the second button
 * explains it.
 */
const Offline = ({ of: auction }: { readonly of: MyAuction }) => (
  <>
    <Button variant="bare" label={t('离线竞价设置')} onTap={() => changeOfflineBid(auction)}>
      <Icon of={iconOffline} size={18} color={COLORS[offlineBidState(auction)]} />
    </Button>{' '}
    <HelpButton tone="content" onTap={() => tellOffline(auction)} />
  </>
);

async function changeOfflineBid({ ym, lxjj_zdcj }: MyAuction): Promise<void> {
  const isOpen = await showActionSheet({ 离线竞价设置: true, 取消离线竞价: false });
  if (isOpen !== undefined) await open(offlineBidCheck, { lxjjys: [suggestBudget(ym, lxjj_zdcj)], isOpen });
}

function tellOffline(auction: MyAuction): Promise<void> {
  const { lxjj_zttxt, lxjj_zdcj, lxjj_sm, lxjj_gxsj } = auction;
  const more = [
    [t('最高预算'), amountText(lxjj_zdcj)],
    [t('运行说明'), lxjj_sm],
    [t('更新时间'), lxjj_gxsj],
  ] as const;
  const lines = [
    [t('离线竞价'), lxjj_zttxt || '--'] as const,
    ...(offlineBidState(auction) === 'unOpen' ? [] : more),
  ];
  const text = lines.map(([name, value]) => `${name}：${escapeHtml(tServer(value))}`).join('<br>');
  return showAlert(text, { title: t('说明'), align: 'start', ok: t('我知道了') });
}

const ENDS: Readonly<Record<string, TagTone>> = { 得标: 'success', 待扣款: 'warning' };
const known = (amount: string): string => (amount === '0' ? '--' : amountText(amount));

interface EndedProps {
  readonly auction: MyAuction;
  readonly of: MyBidsTabLogic['auctions'];
}

/** An auction that has ended. */
export function EndedAuctionRow({ auction, of }: EndedProps) {
  const { id, ym, qian, lxjj_zdcj, sj_qian, dbid, jssj } = auction;
  const end = outcomeText(auction);
  return (
    <DomainRow
      of={of}
      row={auction}
      domain={ym}
      end={<End of={auction} tone={ENDS[end]} text={tServer(end) || '--'} />}
      onTap={() => open(auctionDetail, id)}
      facts={[
        { name: t('结拍价格'), value: <Amount value={qian} size={14} tone="warning-text" /> },
        { name: t('离线价格'), value: known(lxjj_zdcj) },
        { name: t('实付金额'), value: known(sj_qian) },
        { name: t('得标UID'), value: dbid || '--' },
        { name: t('结束时间'), value: jssj, wide: true },
      ]}
    />
  );
}

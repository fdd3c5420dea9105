import {
  addCollect,
  cancelCollect,
  getDomainStatus,
  rightActionColor,
  rightActionTitle,
  type RushDomain,
  standing,
  withStatus,
} from '#/api/backorders/domains';
import { fromWords } from '#/base/filter_params';
import type { Source } from '#/base/record';
import { hkString, t } from '#/base/texts';
import { NotifyDomainCollectEvent } from '#/base/topics';
import { domainSynthesizeInfoLink } from '#/base/web_links';
import { open, toWeb } from '#/navigation';
import { traceEvent } from '#/services/usage_events';
import { checkUserIsLogin } from '#/services/user';
import type { PagedList } from '#/state';
import { Amount, Button, Picture, Row, say, Tag, Text, toast } from '#/ui';
import { iconStar, iconStarFill } from '#/ui/pictures';
import { DomainIcons } from '#/views/domain_head';
import { MarketRow } from '#/views/market_row';
import { biddingDetail } from '../auctions/routes';
import { domainBrokerEntrustBuy } from '../broker/routes';
import { dpDetail } from '../market/routes';
import { batchRegister } from '../registration/routes';
import { domainOrder, myOrderDomainsSearch } from './routes';

type Drops = PagedList<RushDomain, Source>;

interface DropRowProps {
  readonly drop: RushDomain;
  readonly of: Drops;
  readonly selectable?: boolean;
  readonly expanded: boolean;
}

/** A domain that is about to be deleted, or was, in the lists of the market. */
export function DRListItemWidget({ drop, of: drops, selectable, expanded }: DropRowProps) {
  const { ym, icon2, free, gj, cd, zcsj, scsj } = drop;
  return (
    <MarketRow
      row={drop}
      of={selectable ? drops : undefined}
      badges={
        <>
          <DomainIcons of={icon2} />
          {free === 1 && <Tag tone="error">{t('0元预订')}</Tag>}
        </>
      }
      price={
        <Text size={12} tone="subtitle">
          {t('估价')} <Amount value={gj} size={14} tone="error" />
        </Text>
      }
      expanded={expanded}
      facts={{ [t('域名长度')]: cd, [t('原注册时间')]: zcsj, [t('删除时间')]: scsj }}
      actions={
        <Row gap={2}>
          <Star of={drop} />
          <RightAction drop={drop} of={drops} />
        </Row>
      }
      onTap={() => toWeb(domainSynthesizeInfoLink(ym))}
    />
  );
}

function Star({ of: { ym, fav } }: { readonly of: RushDomain }) {
  const isCollected = fav === 1;
  const turn = async () => {
    await checkUserIsLogin();
    const send = isCollected ? cancelCollect : addCollect;
    const answer = await send.with({ loading: '加载中...' })(ym);
    if (answer.code !== 1) return say(answer);
    toast(isCollected ? t('取消收藏成功') : t('收藏成功'));
    if (!isCollected) traceEvent('domain_order_collect', { label: 'times' });
    NotifyDomainCollectEvent.send({ domains: [ym], collected: !isCollected });
  };
  return (
    <Button look="bare" onTap={turn} label={isCollected ? t('取消收藏') : t('收藏')}>
      <Row pad={10}>
        <Picture
          of={isCollected ? iconStarFill : iconStar}
          size={20}
          color={isCollected ? 'var(--warning)' : 'var(--help)'}
        />
      </Row>
    </Button>
  );
}

type Act = (drop: RushDomain, drops: Drops) => unknown;

/** What a tap does, by the `standing` of the domain. */
const ACTS: Readonly<Record<number, Act>> = {
  [-2]: ({ ym }) => open(myOrderDomainsSearch, { type: 'myOrder', status: '0', params: fromWords(ym) }),
  [-1]: async (drop, drops) => {
    const status = await getDomainStatus.with({ loading: '加载中...' })(drop);
    drops.change((rows) => rows.map((row) => (row.ym === drop.ym ? withStatus(row, status) : row)));
  },
  0: ({ ym, ydzt }) => ydzt === 0 && open(domainOrder, [ym]),
  1: ({ ym }) => open(batchRegister, { domains: [ym], isCartEnter: false }),
  2: ({ ym }) => open(domainBrokerEntrustBuy, ym),
  3: ({ id }) => open(dpDetail, { data: id }),
  4: ({ id }) => open(biddingDetail, id),
};

/** After the server was asked about a domain, its words stand in place of a button, and lead on all the same. */
function RightAction({ drop, of: drops }: Pick<DropRowProps, 'drop' | 'of'>) {
  const { zt, code, msg } = drop;
  const title = t(rightActionTitle(drop));
  const act = () => ACTS[standing(drop)]?.(drop, drops);
  if (code === 0 && (zt === 0 || zt === 1))
    return (
      <Button look="plain" size="small" onTap={act}>
        {title}
      </Button>
    );
  return (
    <Tag tone={rightActionColor(drop)} onTap={act}>
      {hkString(msg) || title}
    </Tag>
  );
}

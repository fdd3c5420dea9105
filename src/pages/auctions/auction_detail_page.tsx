import { useState } from 'preact/hooks';
import { ENDED_TAB } from '#/base/bids';
import { formatDate } from '#/base/dates';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { domainBaiduLink, webLink } from '#/base/web_links';
import { open, openWebPage, page } from '#/navigation';
import { user } from '#/services/user';
import {
  Amount,
  AmountInput,
  BidBar,
  Button,
  Card,
  Chip,
  Column,
  CountdownClock,
  CountdownEnd,
  HelpButton,
  Link,
  Page,
  RadioGroup,
  ResourceView,
  Row,
  Spinner,
  Statistics,
  TabBar,
  Text,
  Tip,
  useAutoLoad,
} from '#/ui';
import { icJjCharge, iconHeart, iconHeartFill, icWxJjTx } from '#/ui/pictures';
import { DomainHeader } from '#/views/domain_header';
import { myBids } from '../bids/routes';
import { entrustBuy } from '../broker/routes';
import { borrowCredit, recharge } from '../funds/routes';
import { AuctionInfo } from './auction_detail_info';
import { AuctionDetailLogic } from './auction_detail_logic';
import { BidRecords } from './bid_records';
import type { OwnBid } from './own_bid';

export default page(AuctionDetailLogic, function AuctionDetailPage({ logic }) {
  return (
    <Page title={t('竞价详情')} action={{ text: t('刷新'), onTap: () => logic.refresh('rightRefresh') }}>
      <ResourceView of={logic.auction}>{() => <Auction logic={logic} />}</ResourceView>
      <Bid logic={logic} />
    </Page>
  );
});

interface LogicProps {
  readonly logic: AuctionDetailLogic;
}

const TABS = ['基本信息', '出价记录'];

function Auction({ logic }: LogicProps) {
  const { ym, jj_icon2, yd, isyc } = logic.auction.value!;
  const [tab, choose] = useState(0);
  // Loads the bids even if their tab isn't chosen. If the session has expired, only this request fails.
  useAutoLoad(logic.records, 'silent');
  return (
    <>
      <DomainHeader
        name={ym}
        icons={jj_icon2}
        chips={
          <>
            <Chip tinted onTap={() => openWebPage(domainBaiduLink(ym))}>
              {t('百度')}
            </Chip>
            {yd !== 0 && (
              <Chip tinted={isyc !== 1} onTap={() => logic.hide()}>
                {isyc === 1 ? t('取消隐藏') : t('隐藏')}
              </Chip>
            )}
          </>
        }
      >
        <Time logic={logic} />
        <Price logic={logic} />
        {logic.unsure && (
          <Tip persistent>
            {t('您的出价{amount}元已发出，但没有收到回复。出价可能已经生效，请勿重复出价。', {
              amount: `<b>${amountText(logic.unsure)}</b>`,
            })}
          </Tip>
        )}
      </DomainHeader>
      <Card padding={0}>
        <TabBar titles={TABS.map((title) => t(title))} chosen={tab} onChoose={choose} />
        {tab === 1 && <BidRecords logic={logic} />}
      </Card>
      {tab === 0 && <AuctionInfo logic={logic} />}
    </>
  );
}

/** Shows the remaining time, or how the auction has ended. */
function Time({ logic }: LogicProps) {
  const { zt, ym } = logic.auction.value!;
  if (zt !== 1 && logic.countdown.secondsLeft) return <CountdownClock of={logic.countdown} />;
  if (zt !== 1)
    return <CountdownEnd tone="link" title={t('即将结束')} text={t('竞价还未结束，请继续等待')} />;
  if (logic.isWon)
    return (
      <CountdownEnd
        tone="success"
        title={t('竞价成功')}
        text={t('恭喜您已得标')}
        link={{ text: t('查看域名'), onTap: () => open(myBids, ENDED_TAB) }}
      />
    );
  return (
    <CountdownEnd
      tone="error"
      title={t('竞价结束')}
      text={t('竞价已结束，您可以')}
      link={{ text: t('委托购买'), onTap: () => open(entrustBuy, ym) }}
    />
  );
}

function Price({ logic }: LogicProps) {
  const { qian_sc, yd, iflx, loadedAt } = logic.auction.value!;
  const standing = () => {
    if (logic.unsure)
      return (
        <Text tone="warning" size={20} lineHeight={32} bold>
          {t('核对中')} <Spinner />
        </Text>
      );
    if (yd !== 1 || !user.isSignedIn)
      return (
        <Text size={20} lineHeight={32}>
          {t('您未参与')}
        </Text>
      );
    return (
      <Text tone={iflx === 1 ? 'success' : 'error'} size={20} lineHeight={32} bold>
        {iflx === 1 ? t('领先') : t('落后')}
      </Text>
    );
  };
  return (
    <Statistics
      of={[
        {
          name: logic.unsure ? t('{time}的价格', { time: formatDate(loadedAt, 'HH:mm:ss') }) : t('当前价格'),
          value: <Amount value={qian_sc} size={24} unit="元" tone="error" />,
        },
        { name: t('我的状态'), value: standing() },
      ]}
    />
  );
}

// --- The bar at the bottom ---

function Bid({ logic }: LogicProps) {
  const { ownBid: own } = logic;
  const { value: auction } = logic.auction;
  const hasEnded = auction?.zt === 1;
  return (
    <BidBar
      warm={own.isPaid}
      disabled={!auction}
      icons={[
        !hasEnded &&
          user.isSignedIn && { text: t('微信提醒'), picture: icWxJjTx, onTap: () => logic.remind() },
        auction?.yd === 1 && {
          text: auction.gz === 1 ? t('已关注') : t('添加关注'),
          picture: auction.gz === 1 ? iconHeartFill : iconHeart,
          color: auction.gz === 1 ? 'var(--error)' : undefined,
          onTap: () => logic.follow(),
        },
        { text: t('充值余额'), picture: icJjCharge, onTap: () => open(recharge, {}) },
      ]}
      main={
        <Button wide disabled={hasEnded} onTap={() => logic.bid()}>
          {auction?.yd === 0 ? t('闯入竞价') : t('立即出价')}
        </Button>
      }
    >
      <Column gap={12} padding={[0, 0]}>
        {own.canSwitch && <Modes of={own} />}
        <Row gap={12} padding={[0, 0]}>
          <Money logic={logic} />
          <AmountInput
            value={own.amount}
            onInput={(text) => own.type(text)}
            onStep={(more) => own.step(more)}
            onEnter={() => own.endTyping()}
            maxLength={8}
            size={44}
          />
        </Row>
      </Column>
    </BidBar>
  );
}

const MODES = [
  { value: 'proxy', text: '代理出价', help: 'entrustBidLink' },
  { value: 'actual_paid', text: '实付出价', help: 'actualBidLink' },
] as const;

const Modes = ({ of: own }: { readonly of: OwnBid }) => (
  <RadioGroup
    variant="segments"
    choices={MODES.map(({ value, text, help }) => ({
      value,
      label:
        value === 'actual_paid' && own.isPaid ? (
          <Text tone="error" bold>
            {t(text)}
          </Text>
        ) : (
          t(text)
        ),
      extra: <HelpButton tone="content" onTap={() => openWebPage(webLink(help))} />,
    }))}
    value={own.mode}
    onChoose={(mode) => mode !== own.mode && own.turnTo(mode)}
  />
);

/** Shows the user's balance, and how much of it the bid needs. */
function Money({ logic }: LogicProps) {
  const { value: auction } = logic.auction;
  const { yue = '--', bzj2 = 0 } = auction ?? {};
  const { isPaid, amount, frozen } = logic.ownBid;
  const need = (
    <Amount value={!auction ? '--' : isPaid ? amount || 0 : frozen} size={13} unit="元" tone="link" />
  );
  if (!user.isSignedIn)
    return (
      <Text size={12} tone="subtitle" grow>
        {t('暂未登录')} {isPaid ? t('最高预算') : t('需冻结')}：{need}
      </Text>
    );
  return (
    <Text size={12} tone="subtitle" grow>
      {t('可用余额')}：<Amount value={yue} size={13} unit="元" tone="link" />
      <br />
      {bzj2 > 1000 && (
        <>
          (<Link onTap={() => open(borrowCredit)}>{t('申请信用额度')}</Link>)
          <br />
        </>
      )}
      {isPaid ? t('最高预算') : t('本次需冻结')}：{need}
    </Text>
  );
}

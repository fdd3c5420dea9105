import { useEffect, useMemo, useState } from 'preact/hooks';
import { Listing } from '#/api/market/listings';
import { t } from '#/base/i18n';
import { Countdown, Resource } from '#/state';
import {
  Amount,
  AmountEye,
  Artwork,
  BidBar,
  Button,
  Card,
  ChatList,
  ChatMessage,
  Column,
  CountdownClock,
  CountdownEnd,
  FadingPage,
  Hall,
  HallBar,
  HallLine,
  HallNote,
  HallShortcut,
  Member,
  Money,
  Page,
  Profile,
  QrCode,
  Rank,
  Rating,
  ResourceView,
  Statistics,
  Text,
  WideCard,
} from '#/ui';
import {
  avatar,
  bgBidHallMsgEmoji,
  icAuctionHallMy,
  icAuctionHallSearch,
  icKefuAvatar,
  icMsgSend,
  iconHeart,
  iconStar,
  mineIconMember,
} from '#/ui/pictures';
import { DomainHeader } from '#/views/domain_header';
import { MarketRow } from '#/views/market_row';
import { PaymentMethods } from '#/views/payment_methods';
import { nothing } from './nothing';

const auction = new Resource({ load: async () => 'lanhai.example' });

export function Auction() {
  const countdown = useMemo(() => new Countdown(new AbortController().signal), []);
  useEffect(() => countdown.set(93_784), []);
  return (
    <Page title={t('竞价详情')}>
      <ResourceView of={auction}>
        {(name) => (
          <DomainHeader name={name} icons={['bd_rz']} capitalL>
            <Statistics
              of={[
                { name: t('当前价格'), value: <Amount value={12800} size={24} /> },
                { name: t('出价次数'), value: 12 },
                { name: t('参与人数'), value: 5 },
              ]}
            />
            <CountdownClock of={countdown} />
            <CountdownEnd
              tone="success"
              title={t('得标')}
              text={t('请在24小时内付款')}
              link={{ text: t('去付款'), onTap: nothing }}
            />
          </DomainHeader>
        )}
      </ResourceView>
      <BidBar
        icons={[
          { text: t('关注'), picture: iconHeart, onTap: nothing },
          { text: t('提醒'), picture: iconStar, onTap: nothing },
        ]}
        main={<Button wide>{t('出价')}</Button>}
      />
    </Page>
  );
}

const SAID = [
  { own: false, text: '您好，请问有什么可以帮您？' },
  { own: true, text: '域名 lanhai.example 的续费没有到账。' },
  { own: false, text: '已为您查询，<a href="/app/user/domain/renew_list">续费记录</a>显示正在处理。' },
];

export const Conversation = () => (
  <Page title={t('客服')}>
    <ChatList
      of={SAID}
      row={({ own, text }) => (
        <ChatMessage
          isOwn={own}
          picture={own ? avatar : icKefuAvatar}
          about="03-18 09:42"
          note={own ? t('已读') : undefined}
        >
          <Text>{text.replace(/<[^>]+>/g, '')}</Text>
        </ChatMessage>
      )}
    />
  </Page>
);

const LINES = ['参与出价1200，出价域名-', '大家好', '得标域名-'].map((text, at) => ({ text, at }));

export const AuctionHall = () => (
  <Hall
    title={t('竞价大厅')}
    about={t('竞价正在火热进行中')}
    onClose={nothing}
    online={168}
    faces={['a', 'b']}
    ranks={['lanhai.example', '8848.example', 'cha.example', 'ill1.example'].map((name, place) => (
      <Rank key={name} place={place} title={name} end={`${12 - place}`} onTap={nothing} />
    ))}
    notes={
      <HallNote picture={bgBidHallMsgEmoji} warm onTap={nothing}>
        lanhai.example 得标
      </HallNote>
    }
    shortcuts={
      <>
        <HallShortcut picture={icAuctionHallSearch} text={t('竞价列表')} onTap={nothing} />
        <HallShortcut picture={icAuctionHallMy} text={t('我的竞价')} onTap={nothing} />
      </>
    }
  >
    <ChatList
      of={LINES}
      row={({ text, at }) => (
        <HallLine
          name={`8${at}17`}
          color="#7ddfff"
          text={text}
          domain={at === 1 ? undefined : 'lanhai.example'}
        />
      )}
    />
    <HallBar
      name={t('常用语')}
      text=""
      onTap={nothing}
      send={{ picture: icMsgSend, label: t('发送'), onTap: nothing }}
    />
  </Hall>
);

export function Account() {
  const [shown, show] = useState(false);
  return (
    <FadingPage title={t('我的')} behind={<Artwork variant="paper" height={220} dot={[231, 28]} />}>
      <Profile id="8806217" certified level={t('高级会员')} picture="" onTap={nothing} />
      <Member
        name={t('高级会员')}
        text={t('享续费优惠与专属客服')}
        action={{ text: t('立即续费'), onTap: nothing }}
      />
      <Money
        of={[
          { name: t('总金额（元）'), value: '12,864.50', onTap: nothing },
          { name: t('可用'), value: '12,184.50', onTap: nothing },
          { name: t('冻结'), value: '680.00', onTap: nothing },
        ]}
        shown={shown}
        onShow={() => show(!shown)}
        action={t('充值')}
        onAction={nothing}
      />
      <WideCard
        title={t('邀请好友')}
        text={t('邀请好友，共享返佣')}
        picture={mineIconMember}
        onTap={nothing}
      />
      <Card>
        <AmountEye shown={shown} onTap={() => show(!shown)} />
      </Card>
    </FadingPage>
  );
}

const listing = Listing.parse({ id: 7, ym: 'lanhai.example', jj: '双拼好记', jj_icon2: ['bd_rz'] });

export function Pieces() {
  const [stars, setStars] = useState(4);
  const [way, setWay] = useState<'balance' | 'aliPay'>('balance');
  return (
    <Page title={t('支付方式')}>
      <MarketRow
        row={listing}
        price={<Amount value={12800} />}
        expanded
        facts={{ [t('出价次数')]: 12 }}
        actions={<Button size="small">{t('出价')}</Button>}
        onTap={nothing}
      />
      <Card>
        <PaymentMethods
          of={['balance', 'aliPay']}
          value={way}
          onChoose={(chosen) => setWay(chosen as typeof way)}
          note={(each) => each === 'balance' && `${t('当前可用余额')}：¥12,184.50`}
        />
      </Card>
      <Card>
        <Column gap={12} align="center">
          <Rating of={stars} onChoose={setStars} />
          <QrCode text="weixin://wxpay/bizpayurl?pr=sandbox" size={160} />
        </Column>
      </Card>
    </Page>
  );
}

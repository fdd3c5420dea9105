import { useState } from 'preact/hooks';
import { RANK_TYPES, type RankType } from '#/api/auctions/ranking';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { open, page } from '#/navigation';
import {
  ChatList,
  ChoiceList,
  Hall,
  HallBar,
  HallLine,
  HallNote,
  HallShortcut,
  Link,
  Rank,
  RankCard,
  ResourcePart,
  Row,
  showModal,
  showPopover,
  TabPanels,
} from '#/ui';
import {
  bgBidHallMsgEmoji,
  bgBidHallMsgRecommendEmoji,
  icAuctionHallMy,
  icAuctionHallSearch,
  icMsgSend,
} from '#/ui/pictures';
import { myBids } from '../bids/routes';
import { AuctionHallLogic } from './auction_hall_logic';
import type { Said } from './hall_feed';
import { auctionDetail, auctionMarket } from './routes';

/** How many places of a ranking the page shows. A dialog shows all of them. */
const BEST = 5;
const TABS = ['hm', 'db'] as const;

export default page(AuctionHallLogic, function AuctionHallPage({ logic }) {
  const { online, won, recommended, phrase } = logic;
  return (
    <Hall
      title={t('竞价大厅')}
      about={t('竞价正在火热进行中')}
      onClose={() => logic.close()}
      online={online?.zxrs ?? 0}
      faces={online?.tx ?? []}
      ranks={<Rankings logic={logic} />}
      notes={
        <>
          {recommended && (
            <HallNote picture={bgBidHallMsgRecommendEmoji} onTap={() => open(auctionDetail, recommended.ym)}>
              {RANK_TYPES.cnxh.title(recommended)}
            </HallNote>
          )}
          {won.map(({ mc, nr }) => (
            <HallNote
              key={nr?.ym}
              picture={bgBidHallMsgEmoji}
              warm
              onTap={() => open(auctionDetail, nr?.ym ?? '')}
            >
              {toDisplayDomain(nr?.ym ?? '-') + t('得标，得标者竞拍号') + mc}
            </HallNote>
          ))}
        </>
      }
      shortcuts={
        <>
          <HallShortcut
            picture={icAuctionHallSearch}
            text={t('竞价列表')}
            onTap={() => open(auctionMarket)}
          />
          <HallShortcut picture={icAuctionHallMy} text={t('我的竞价')} onTap={() => open(myBids, 0)} />
        </>
      }
    >
      <ChatList of={logic.feed.shown} isOwn={({ own }) => own} row={(said) => <SaidLine of={said} />} />
      <HallBar
        name={t('常用语')}
        text={tServer(phrase)}
        onTap={({ currentTarget }) => choosePhrase(logic, currentTarget as Element)}
        send={{ picture: icMsgSend, label: t('发送'), onTap: () => logic.send() }}
      />
    </Hall>
  );
});

async function choosePhrase(logic: AuctionHallLogic, beside: Element): Promise<void> {
  if (logic.phrases.length === 0) return logic.join();
  const phrases = logic.phrases.map((each) => ({ value: each, label: tServer(each) }));
  const chosen = await showPopover<string>(
    beside,
    (close) => <ChoiceList choices={phrases} onChoose={close} />,
    t('常用语'),
  );
  if (chosen) await logic.send(chosen);
}

function SaidLine({ of: { notice, color } }: { readonly of: Said }) {
  const { mc, nr, debiao } = notice;
  const { ym = '', nr: text = '', qian = '' } = nr ?? {};
  const line = { name: mc, color };
  if (ym && debiao === 2)
    return <HallLine {...line} text={t('得标域名-')} domain={ym} onTap={() => open(auctionDetail, ym)} />;
  if (ym && !text)
    return (
      <HallLine
        {...line}
        text={t('参与出价{qian}，出价域名-', { qian: amountText(qian) })}
        domain={ym}
        onTap={() => open(auctionDetail, ym)}
      />
    );
  return <HallLine {...line} text={tServer(text)} />;
}

interface RankingsProps {
  readonly logic: AuctionHallLogic;
}

function Rankings({ logic }: RankingsProps) {
  const [chosen, choose] = useState(0);
  return (
    <TabPanels
      titles={TABS.map((type) => RANK_TYPES[type].name)}
      chosen={chosen}
      onChoose={choose}
      panel={(at) => {
        const type = TABS[at]!;
        const all = places(logic, type);
        return (
          <ResourcePart of={logic.rankings} height={230} skeleton={<EmptyPlaces />}>
            {() => (
              <>
                {all.slice(0, BEST)}
                {all.length > BEST && (
                  <Row justify="center" padding={10}>
                    <Link tone="subtitle" onTap={() => showAll(logic, type)}>
                      {t('查看完整榜单')} ›
                    </Link>
                  </Row>
                )}
              </>
            )}
          </ResourcePart>
        );
      }}
    />
  );
}

/** Shown while the ranking is loading: the numbered places, still without names. */
const EmptyPlaces = () => (
  <div>
    {Array.from({ length: BEST }, (_, place) => (
      <Rank key={place} place={place} title="" end="" />
    ))}
  </div>
);

const showAll = (logic: AuctionHallLogic, type: RankType) =>
  showModal('dialog', () => <RankCard title={RANK_TYPES[type].name}>{places(logic, type)}</RankCard>, {
    closeOnMaskTap: true,
  });

function places({ rankings }: AuctionHallLogic, type: RankType) {
  const { list, title, subtitle } = RANK_TYPES[type];
  return (rankings.value?.[list] ?? []).map((row, place) => (
    <Rank
      key={place}
      place={place}
      title={title(row)}
      end={subtitle(row)}
      onTap={type === 'hm' ? () => open(auctionDetail, row.ym) : undefined}
    />
  ));
}

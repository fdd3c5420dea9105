/*
 * Renders the home page, a search page, menu controls and the search history with fixed sample
 * data. Each export becomes a scene in the gallery, so helpers such as icon, plain and items must
 * stay unexported. The gallery imports this module before it loads the language, so t is called
 * only while a scene renders, not at module level. Taps go to nothing, except in the search
 * history, which hands them to toast.
 */
import { useEffect } from 'preact/hooks';
import { t } from '#/base/i18n';
import { brandName } from '#/base/settings';
import {
  ActionBar,
  Banners,
  Button,
  Card,
  Column,
  Counters,
  HomeContent,
  HomeFrame,
  HotNames,
  Icon,
  IconGrid,
  Image,
  MarketButtons,
  MoneyTile,
  NoticeCard,
  Page,
  PictureCard,
  PictureCards,
  QuickAccess,
  Row,
  saveSearchHistory,
  SearchBox,
  SearchHistory,
  Suggestions,
  TextTicker,
  Tile,
  Tiles,
  toast,
} from '#/ui';
import {
  discoverIconBid,
  discoverIconPrice,
  homeIconMenusMore,
  icAgentEarnings,
  icAgentGiveCoupon,
  icDefaultShopLogo,
  icDomainAnalysis,
  icDomainMore,
  icDomainPush,
  icDomainSold,
  icEmptyDp,
  iconAddRound,
  iconEyeOnFill,
  iconServiceFill,
  mineIconDomainBid,
  mineIconDomainRenew,
  mineIconOtherInvoice,
} from '#/ui/pictures';
import { nothing } from './nothing';

/**
 * Draws the picture in currentColor, so it takes the text colour of the place it is put in. The
 * size is 24 unless the caller gives another: the money tile asks for 16.
 */
const icon = (picture: string, size = 24) => (
  <Button variant="bare" onTap={nothing}>
    <Icon of={picture} size={size} color="currentColor" />
  </Button>
);

/** Returns a picture of a single colour. */
const plain = (color: string) =>
  `data:image/svg+xml;utf8,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 690 150"><path fill="${color}" d="M0 0h690v150H0z"/></svg>`)}`;

/**
 * The counts of the quick access come from shifting 1286 right by the index: 1286, 643, 321 and,
 * for the last entry, 80. That gives numbers of four, three and two digits. The entry at index 3
 * has an undefined count, to show one without a number. The three icons of the grid differ only in
 * their mark: none, add and delete.
 */
export const Home = () => (
  <HomeFrame
    name={brandName()}
    hint={t('查交易、whois、注册/功能')}
    onSearch={nothing}
    icons={[icon(iconServiceFill), icon(iconAddRound)]}
  >
    <QuickAccess
      of={['我的域名', '我的预订', '我的竞价', '急需续费', '等待付款'].map((text, i) => ({
        text: t(text),
        count: i === 3 ? undefined : 1286 >> i,
        onTap: nothing,
      }))}
    />
    <HomeContent>
      <PictureCards>
        <PictureCard
          title={t('一口价')}
          text={t('现买现用更快捷')}
          picture={discoverIconPrice}
          onTap={nothing}
        />
        <PictureCard
          title={t('域名竞价')}
          text={t('竞拍夺得好域名')}
          picture={discoverIconBid}
          onTap={nothing}
        />
      </PictureCards>
      <Column padding={16}>
        <IconGrid
          of={([undefined, 'add', 'delete'] as const).map((mark) => ({
            text: t('更多/管理'),
            picture: <Icon of={homeIconMenusMore} size={28} />,
            mark,
            onTap: nothing,
          }))}
        />
      </Column>
      <NoticeCard
        of={[{ title: t('部分后缀续费价格将于下月起调整'), time: '12-28', onTap: nothing }]}
        onTap={nothing}
      />
      <Banners
        of={['#7aa9d8', '#ffd27a'].map((color) => ({ imgurl: plain(color), url: '' }))}
        onTap={nothing}
      />
      <Tiles title={t('财务中心')}>
        <MoneyTile
          title={t('总金额（元）')}
          icon={icon(iconEyeOnFill, 16)}
          amount="1,234,567"
          action={t('在线充值')}
          onTap={nothing}
        />
        <Tile title={t('资金明细')} picture={mineIconOtherInvoice} color="#3886fb" onTap={nothing} />
        <Tile title={t('优惠券')} picture={icAgentGiveCoupon} color="#ef4b4b" onTap={nothing} />
        <Tile title={t('我的积分')} picture={icAgentEarnings} color="#e87a13" onTap={nothing} />
      </Tiles>
    </HomeContent>
  </HomeFrame>
);

/**
 * Shows the search box with text already typed and a suggestion below it, so the open state is
 * visible without typing.
 */
export const Search = () => {
  // Both lists of hot names share this array. The second name is in the ASCII form of an
  // international domain name, which starts with xn--.
  const names = ['alpha.com', 'xn--fiq228c.cn'].map((name) => ({ name, onTap: nothing }));
  return (
    <Page
      white
      title={
        <SearchBox
          kind="text"
          text="abc"
          placeholder={t('请输入您要查询的域名/功能')}
          onInput={nothing}
          below={<Suggestions of={[{ text: t('查询 {text} 综合信息', { text: 'abc' }), onTap: nothing }]} />}
        />
      }
    >
      <HotNames variant="rush" title={t('今日热门抢注')} of={names} />
      <HotNames variant="bidding" title={t('今日热门竞价')} of={names} />
    </Page>
  );
};

/**
 * Holds the untranslated texts, because this array is built when the module loads, before a
 * language is there.
 */
const ITEMS = [
  { text: '解析域名', picture: icDomainAnalysis },
  { text: '出售域名', picture: icDomainSold },
  { text: 'PUSH域名', picture: icDomainPush },
  { text: '更多', picture: icDomainMore },
];
/**
 * Translates at each call, so a scene must call this while it renders. The spread comes first, so
 * the translated text replaces the raw one.
 */
const items = () => ITEMS.map((item) => ({ ...item, text: t(item.text), onTap: nothing }));

/**
 * The three images cover a picture from data, an empty source and a source that can't be decoded
 * as a picture, which has a fallback icon. btoa throws on characters above U+00FF, so the logo
 * must be SVG text without them. The market buttons and the action bar stand beside the page, not
 * inside it.
 */
export const Menus = () => (
  <>
    <Page title={t('竞价')}>
      <Counters
        of={[
          { text: t('竞价中'), count: 12, onTap: nothing },
          { text: t('已结束'), count: 3, onTap: nothing },
        ]}
      />
      <Card padding={[8, 0]}>
        <IconGrid
          of={[
            ...items(),
            { text: t('竞价'), picture: mineIconDomainBid, onTap: nothing, count: 3 },
            { text: t('续费'), picture: mineIconDomainRenew, onTap: nothing, count: 120 },
          ]}
        />
      </Card>
      <Card>
        <TextTicker
          of={[t('域名到期后将无法解析，请尽快续费。'), t('域名备注自动同步到预订域名，竞价域名。')]}
        />
      </Card>
      <Card>
        <Row gap={10}>
          <Image src={`data:image/svg+xml;base64,${btoa(icDefaultShopLogo)}`} size={40} round />
          <Image src="" size={40} radius={8} />
          <Image src="data:," size={40} fallback={<Icon of={icEmptyDp} size={40} />} />
        </Row>
      </Card>
    </Page>
    <MarketButtons onAll={nothing} onFilter={nothing} />
    <ActionBar of={items()} />
  </>
);

export function Searches() {
  // Runs once after the first render, so the history is first drawn before these queries are
  // saved.
  useEffect(() => {
    // The second query holds a line break, to show how an entry of several lines looks. The name
    // bidding must be the same here and in SearchHistory, or the scene shows another history.
    for (const query of ['a.example', 'lanhai.example\nb.example', '1688', 'logistics', '三声母', '双拼'])
      saveSearchHistory('bidding', query);
  }, []);
  return (
    <Page title={t('搜索')}>
      <SearchHistory of="bidding" onTap={toast} />
    </Page>
  );
}

/*
 * Renders notices, conversations, a shop page and the pieces of a settlement page from fixed data.
 * Only the choice of a logo has state; the other handlers do nothing.
 */
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import {
  Aside,
  BoxRow,
  Card,
  Column,
  ConversationRow,
  FlowPicture,
  MoneyBackground,
  MoneyCard,
  Notice,
  Page,
  PictureChoice,
  RankBadge,
  Row,
  ShopBackground,
  ShopFront,
  ShopFrontSkeleton,
  Text,
  Totals,
} from '#/ui';
import { bgDomainOrderFlow, icNotice } from '#/ui/pictures';
import { nothing } from './nothing';

/**
 * Each part of a notice is told apart by its fields: a text, a sum, a domain, a remark, several
 * names in one string separated by commas, or a name with a value. The second notice leaves out
 * the tag and the link, to show that both are optional.
 */
export const Notices = () => (
  <Page title={t('交易通知')} brand>
    <Notice
      time="2026-12-29 18:20:41"
      of={{
        title: t('竞价奖励提醒'),
        tag: { text: t('竞价奖金'), tone: 'success' },
        parts: [
          { text: t('恭喜您，账户ID：{uid}，获得奖金', { uid: 8806217 }) },
          { sum: t('竞价奖金'), of: '1860' },
        ],
        link: { text: t('查看详情'), onTap: nothing },
      }}
    />
    <Notice
      time="2026-12-30 21:14:06"
      of={{
        title: t('抢注预订提醒'),
        parts: [
          { domain: 'hui-yi.example' },
          { remark: t('预订即将截止') },
          { names: 'xinglu.example,mogu365.example' },
          { name: t('预订截止时间'), value: '2027-01-03 12:00:00', tone: 'warning-text' },
        ],
      }}
    />
  </Page>
);

/**
 * Shows a small count, none and one of three digits. The counts are also the keys, so they must
 * differ.
 */
export const Conversations = () => (
  <Page title={t('消息')}>
    {[3, 0, 168].map((unread) => (
      <ConversationRow
        key={unread}
        name={t('系统消息')}
        picture={icNotice}
        last={t('春节期间客服安排')}
        at="2026-12-30 21:14:06"
        unread={unread}
        onTap={nothing}
      />
    ))}
  </Page>
);

/**
 * Puts the skeleton right above the loaded shop front, so their layouts can be compared. Each pick
 * uses its domain as its id.
 */
export const Shop = () => (
  <Page title={t('店铺详情')} light background={<ShopBackground />}>
    <ShopFrontSkeleton />
    <ShopFront
      name="蓝海精品域名"
      logo=""
      company
      since="2019-06-12"
      onReport={nothing}
      facts={[
        { name: t('信用'), value: '12860分' },
        { name: t('等级'), value: '3' },
        { name: t('开张天数'), value: '2759' },
      ]}
      picks={['yunqi.example', '山岚.example'].map((domain) => ({ id: domain, domain, price: '68000' }))}
      onPick={nothing}
    />
  </Page>
);

/**
 * Built once at module level, so the chosen logo stays the same object as its entry in the list
 * across renders.
 */
const LOGOS = [1, 2, 3, 4, 5].map((id) => ({ id, url: '' }));

export function Pieces() {
  // Starts with the first logo. What PictureChoice passes to choose becomes the chosen one at the
  // next render.
  const [logo, choose] = useState(LOGOS[0]);
  // The third total has an undefined value, to show a sum that isn't known. Badges count from 0,
  // so the four stand for the first to the fourth place.
  return (
    <Page title={t('结算中心')} light background={<MoneyBackground />}>
      <MoneyCard>
        <Totals
          of={[
            { name: '可结算金额', value: '12860.5' },
            { name: '冻结金额', value: '168' },
            { name: '补贴金额', value: undefined },
          ]}
        />
      </MoneyCard>
      <Card>
        <Column gap={10}>
          <Row gap={12}>
            {[0, 1, 2, 3].map((at) => (
              <RankBadge key={at} at={at} />
            ))}
          </Row>
          <Aside>{t('预订即将截止')}</Aside>
          <BoxRow onTap={nothing}>
            <Text grow>{t('自动结算')}</Text>
          </BoxRow>
          <FlowPicture of={bgDomainOrderFlow} label={t('预订流程')} />
        </Column>
      </Card>
      <PictureChoice of={LOGOS} chosen={logo} onChoose={choose} label="Logo" />
    </Page>
  );
}

/*
 * Shows a menu of agent tools as cards of links, with the user's id above them. The links are
 * plain data: the page turns each inner array of `GROUPS` into a card and each entry into a row,
 * and a tap runs the entry's `onTap`, which opens either a page of the app or one of the web site.
 * The logic class only requests the account overview, and the page reads the result from the
 * shared `user` service.
 */
import { t } from '#/base/i18n';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { Artwork, Card, Column, FadingPage, FormRow, Icon, Image, Row, Text } from '#/ui';
import {
  avatar,
  icAgentAd,
  icAgentArticle,
  icAgentArticlePublish,
  icAgentEarnings,
  icAgentGiveCoupon,
  icAgentGiveVip,
  icAgentIntro,
  icAgentInvite,
  icAgentPromotionWay,
  icAgentSuccessRecord,
  icAgentUnderling,
  icAgentWebsite,
  icAgentYkjJj,
  icGoldVipBadge,
} from '#/ui/pictures';
import { fundsHistory } from '../funds/routes';
import { allListings } from '../market/routes';
import { fixedPriceMarkup, giveCoupon, giveMembership, invitations, referredUserList } from './routes';

interface AgentLink {
  /**
   * Untranslated text. The page passes it to `t` while rendering, so the constant can be built
   * when the module loads.
   */
  readonly title: string;
  readonly icon: string;
  /**
   * The result type is `unknown` so that functions returning a promise and functions returning
   * nothing both fit.
   */
  readonly onTap: () => unknown;
}

/** Returns a function that opens a page of the registrar's web site. `name` is the last part of its address. */
const ofSite = (name: string) => () => openWebPage(`user/#/${name}`);
/** The filter with which the page of all listings shows only sold domains. */
const SOLD = { returnParams: { map: { zt: '1', cjsj: '1' }, list: [] }, isFilter: false };

/**
 * The title of a group's first link is also the key of its card. So a group must not be empty,
 * because `links[0]!` would then fail, and the first titles must differ between groups. Titles
 * within a group are the row keys and must differ as well.
 */
const GROUPS: readonly (readonly AgentLink[])[] = [
  [
    { title: '网站设置', icon: icAgentWebsite, onTap: ofSite('agent_1') },
    { title: '广告设置', icon: icAgentAd, onTap: ofSite('agent_7') },
    { title: '文章管理', icon: icAgentArticle, onTap: ofSite('agent_9') },
    { title: '发布文章', icon: icAgentArticlePublish, onTap: ofSite('agent_8') },
  ],
  [
    { title: '邀请金牌', icon: icAgentInvite, onTap: () => open(invitations) },
    { title: '推广用户', icon: icAgentUnderling, onTap: () => open(referredUserList) },
    { title: '赠送会员', icon: icAgentGiveVip, onTap: () => open(giveMembership) },
    { title: '赠送优惠券', icon: icAgentGiveCoupon, onTap: () => open(giveCoupon) },
    {
      title: '金牌收益',
      icon: icAgentEarnings,
      onTap: () => open(fundsHistory, { isJP: true, index: 0 }),
    },
  ],
  [
    { title: '一口价加价', icon: icAgentYkjJj, onTap: () => open(fixedPriceMarkup) },
    {
      title: '成交记录',
      icon: icAgentSuccessRecord,
      onTap: () => open(allListings, { type: '7', data: SOLD }),
    },
    { title: '折扣介绍', icon: icAgentIntro, onTap: ofSite('agent_3') },
    { title: '推广方法', icon: icAgentPromotionWay, onTap: ofSite('agent_fuzhu') },
  ],
];

class AgentManageLogic extends PageLogic {
  /**
   * The page doesn't wait for this reply. Until `user.overview` is set, the header shows "ID:"
   * without a number.
   */
  override onOpen(): void {
    this.onVisible(() => user.getOverview());
  }
}

/** The menu for gold members, who can sell domains on a resale site of their own. */
export default page(AgentManageLogic, function AgentManagePage() {
  return (
    <FadingPage
      titled
      title={t('金牌管理')}
      behind={<Artwork variant="paper" height={200} dot={[-44, 94]} whole />}
    >
      <Row gap={12} padding={[8, 20]}>
        <Image src="" size={52} round placeholder={<Icon of={avatar} size={52} />} />
        <Column gap={6}>
          <Text size={17} bold>
            ID:{user.overview?.uid}
          </Text>
          <Icon of={icGoldVipBadge} size={[72, 20]} />
        </Column>
      </Row>
      {GROUPS.map((links) => (
        <Card key={links[0]!.title}>
          {links.map(({ title, icon, onTap }) => (
            <FormRow key={title} picture={icon} onTap={onTap}>
              {t(title)}
            </FormRow>
          ))}
        </Card>
      ))}
    </FadingPage>
  );
});

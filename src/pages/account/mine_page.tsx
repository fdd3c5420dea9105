import type { AccountOverview } from '#/api/account/account';
import { isTopSeller } from '#/api/account/account';
import { FOR_EVER } from '#/api/agents/membership';
import { getMessageProfile } from '#/api/messages/account';
import { whenConnected } from '#/api/socket_call';
import { nowInChina, parseDate } from '#/base/dates';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { currentBrand } from '#/base/settings';
import { pointsShopLink, webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { checkCertificationUpdate } from '#/services/privacy_consent';
import { REFRESH_MS, user } from '#/services/user';
import { Resource, state } from '#/state';
import {
  Artwork,
  Button,
  Card,
  FadingPage,
  Icon,
  IconGrid,
  Member,
  Money,
  Profile,
  Row,
  useAutoLoad,
  WideCard,
} from '#/ui';
import { discoverIconIntegral, iconScan, iconSetting, icZzmj } from '#/ui/pictures';
import { agentManage } from '../agents/routes';
import { couponList, fundsHistory, recharge } from '../funds/routes';
import { scanner } from '../home/routes';
import { setting } from '../settings/routes';
import { DOMAIN_MENU, type MineEntry, otherMenu } from './mine_menus';
import { profile, upgradeMembership } from './routes';

class MineLogic extends PageLogic {
  readonly avatar = new Resource({
    load: async () => (await whenConnected(getMessageProfile)).data?.tx ?? '',
  });
  /** Whether the amounts are visible. By default they are hidden. */
  @state accessor showAmounts = false;

  override onOpen(): void {
    void checkCertificationUpdate();
    this.every(REFRESH_MS, () => user.refresh());
  }
}

type Level = 'gold' | 'senior' | 'ordinary';
const LEVELS: Readonly<Record<Level, string>> = {
  gold: '金牌会员',
  senior: '高级会员',
  ordinary: '普通会员',
};
const levelOf = ({ isdl, ishy }: AccountOverview): Level => {
  if (isdl === 1) return 'gold';
  return ishy === 1 ? 'senior' : 'ordinary';
};

/** Returns the membership level and how long it lasts, for example "金牌会员 · 永久". */
export function levelText(account: AccountOverview): string {
  const level = levelOf(account);
  const until = account.hydqsj;
  const isOver = () => {
    const end = parseDate(until);
    return !until || (!!end && end <= nowInChina());
  };
  const lasts = { gold: '永久', ordinary: '当前', senior: isOver() ? '已过期' : until }[level];
  // Translates the whole text at once. In traditional Chinese, some of the words have another translation when they
  // stand alone.
  return t(`${LEVELS[level]} · ${until === FOR_EVER && level === 'senior' ? '永久' : lasts}`);
}

export default page(MineLogic, function MinePage({ logic }) {
  useAutoLoad(logic.avatar);
  const account = user.overview;
  const level = account && levelOf(account);
  const isGold = level === 'gold';
  return (
    <FadingPage
      fresh
      title={t('我的')}
      light={isGold}
      behind={<Artwork variant={isGold ? 'gold' : 'paper'} height={220} dot={[-44, 76]} whole />}
      end={
        <Row gap={16}>
          <Button variant="bare" onTap={() => open(scanner)} label={t('扫一扫')}>
            <Icon of={iconScan} size={24} />
          </Button>
          <Button variant="bare" onTap={() => open(setting)} label={t('设置')}>
            <Icon of={iconSetting} size={24} />
          </Button>
        </Row>
      }
    >
      <Profile
        id={account ? String(account.uid) : '-'}
        certified={account && account.rz === 1}
        level={account && levelText(account)}
        onLevel={!account || isGold ? undefined : () => open(upgradeMembership)}
        picture={logic.avatar.value ?? ''}
        light={isGold}
        onTap={() => open(profile)}
      />
      <Membership level={level} />
      <Balance logic={logic} />
      <Menu title={t('域名管理')} of={DOMAIN_MENU} gold={isGold} />
      <WideCard
        title={t('积分商城')}
        text={t('积分可兑换续费抵用券与会员时长')}
        picture={discoverIconIntegral}
        onTap={() => openWebPage(pointsShopLink(), { title: t('我的') })}
      />
      <Menu title={t('其他工具')} of={otherMenu()} />
    </FadingPage>
  );
});

/**
 * The card with the membership level. It shows only "--" until the account is loaded. Otherwise, it would ask even gold
 * members to upgrade.
 */
function Membership({ level }: { readonly level: Level | undefined }) {
  if (!level) return <Member name="--" />;
  const isGold = level === 'gold';
  const apply = () => {
    trackEvent('p16');
    return openWebPage(webLink('applyAgentLink'));
  };
  return (
    <Member
      name={
        <>
          {t(LEVELS[level])}
          {user.summary && isTopSeller(user.summary) && <Icon of={icZzmj} size={16} />}
        </>
      }
      text={isGold ? t('赠送好友会员，可共享多项特权') : t('加入金牌会员，享抵用券、定制大礼包、积分点')}
      action={
        isGold
          ? { text: t('金牌管理'), onTap: () => open(agentManage) }
          : { text: t('申请金牌会员'), onTap: apply }
      }
    />
  );
}

interface LogicProps {
  readonly logic: MineLogic;
}

function Balance({ logic }: LogicProps) {
  const account = user.overview;
  const history = (index: number) => () => open(fundsHistory, { index });
  return (
    <Money
      of={[
        { name: t('总金额（元）'), value: amountText(account?.zqian), onTap: history(0) },
        { name: t('可用余额'), value: amountText(account?.kqian), onTap: history(0) },
        { name: t('已冻结'), value: amountText(account?.dqian), onTap: history(1) },
        { name: t('优惠券'), value: String(account?.yhqsl ?? '--'), onTap: () => open(couponList) },
      ]}
      shown={logic.showAmounts}
      onShow={() => (logic.showAmounts = !logic.showAmounts)}
      action={t('在线充值')}
      onAction={() => open(recharge, {})}
      gold={currentBrand() === 'korvan' || (account && levelOf(account) === 'gold')}
    />
  );
}

interface MenuProps {
  readonly title: string;
  readonly of: readonly MineEntry[];
  readonly gold?: boolean;
}

const Menu = ({ title, of: entries, gold }: MenuProps) => (
  <Card title={title}>
    <IconGrid
      gold={gold}
      of={entries.map(({ text, picture, onTap, count }) => ({
        text: t(text),
        picture,
        count: user.overview && count?.(user.overview),
        onTap,
      }))}
    />
  </Card>
);

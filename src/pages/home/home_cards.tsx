/*
 * Provides two blocks of links: picture cards that lead to the ways of getting a domain, and tiles
 * for the user's finances. The cards hold no state. The auction card waits for requireSignIn
 * before it runs its tracked handler, so neither the tracking nor the opening happens if that
 * promise rejects. The finance tiles read the balance from the shared user summary and keep only
 * its visibility in local state.
 */
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { open } from '#/navigation';
import { withTracking } from '#/services/analytics';
import { requireSignIn, user } from '#/services/user';
import { AmountEye, MoneyTile, PictureCard, PictureCards, Tile, Tiles } from '#/ui';
import {
  discoverIconBid,
  discoverIconPrice,
  discoverIconRush,
  homeIconRegister,
  icAgentEarnings,
  icAgentGiveCoupon,
  mineIconOtherInvoice,
} from '#/ui/pictures';
import { auctionHall } from '../auctions/routes';
import { backorderMarket } from '../backorders/routes';
import { couponList, fundsHistory, pointsHistory, recharge } from '../funds/routes';
import { fixedPriceMarket } from '../market/routes';
import { registerDomains } from '../registration/routes';

/** Links to the four ways to get a domain: at a fixed price, by registration, in an auction and as a backorder. */
export const HomeDomainCards = () => (
  <PictureCards>
    <PictureCard
      title={t('一口价')}
      text={t('现买现用更快捷')}
      picture={discoverIconPrice}
      onTap={withTracking('p4', () => open(fixedPriceMarket))}
    />
    <PictureCard
      title={t('域名注册')}
      text={t('批量注册优惠多')}
      picture={homeIconRegister}
      onTap={withTracking('p2', () => open(registerDomains))}
    />
    <PictureCard
      title={t('域名竞价')}
      text={t('竞拍夺得好域名')}
      picture={discoverIconBid}
      onTap={() => requireSignIn().then(withTracking('p5', () => open(auctionHall)))}
    />
    <PictureCard
      title={t('域名抢注')}
      text={t('抢先注册好域名')}
      picture={discoverIconRush}
      onTap={withTracking('p3', () => open(backorderMarket))}
    />
  </PictureCards>
);

export function HomeFinance() {
  // The amount starts hidden on every mount, because the choice isn't stored anywhere else.
  const [shown, setShown] = useState(false);
  // A missing summary counts as 0. The fraction is cut off, not rounded: 12.9 becomes 12, and 0.8
  // becomes 0.
  const yuan = Math.trunc(user.summary?.zqian ?? 0);
  // Zero is tested before the mask, so a missing summary or a balance below one yuan shows "-"
  // even while amounts are hidden. A balance of 12.9 shows the asterisks until the user taps the
  // eye, and then amountText(12).
  const amount = yuan === 0 ? '-' : shown ? amountText(yuan) : '******';
  return (
    <Tiles title={t('财务中心')}>
      <MoneyTile
        title={t('总金额（元）')}
        icon={<AmountEye shown={shown} onTap={() => setShown(!shown)} />}
        amount={amount}
        action={t('在线充值')}
        onTap={withTracking('p7', () => open(recharge, {}))}
      />
      <Tile
        title={t('资金明细')}
        picture={mineIconOtherInvoice}
        color="#3886fb"
        onTap={() => open(fundsHistory, { index: 0 })}
      />
      <Tile title={t('优惠券')} picture={icAgentGiveCoupon} color="#ef4b4b" onTap={() => open(couponList)} />
      <Tile
        title={t('我的积分')}
        picture={icAgentEarnings}
        color="#e87a13"
        onTap={() => open(pointsHistory)}
      />
    </Tiles>
  );
}

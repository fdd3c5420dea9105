import type { AccountOverview } from '#/api/account/account';
import { shopSign } from '#/base/brand_texts';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { open } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { chatWithManager, showAccountManager } from '#/services/account_manager';
import { openMenuItem } from '#/services/menu_links';
import { user } from '#/services/user';
import { showActionSheet } from '#/ui';
import {
  mineIconDomainBid,
  mineIconDomainCollect,
  mineIconDomainFocus,
  mineIconDomainMine,
  mineIconDomainPay,
  mineIconDomainRenew,
  mineIconDomainReserve,
  mineIconDomainSale,
  mineIconOtherAbout,
  mineIconOtherCertificate,
  mineIconOtherFeedback,
  mineIconOtherInvoice,
  mineIconOtherProtect,
  mineIconOtherShop,
} from '#/ui/pictures';
import { myBackorders } from '../backorders/routes';
import { myBids } from '../bids/routes';
import { ticketAdd } from '../help/routes';
import { applyInvoice } from '../invoices/routes';
import { collectedDomains, followedListings, myDomains } from '../portfolio/routes';
import { securityCenter } from '../security/routes';
import { myListings } from '../selling/routes';
import { aboutUs } from '../settings/routes';
import { shopSetting } from '../shops/routes';
import { showManagerContact } from './manager_contact';

export interface MineEntry {
  readonly text: string;
  readonly picture: string;
  readonly onTap: () => unknown;
  /** Returns the number on the icon: how many domains need the user's attention. */
  readonly count?: (account: AccountOverview) => number | undefined;
}

export const DOMAIN_MENU: readonly MineEntry[] = [
  { text: '我的域名', picture: mineIconDomainMine, onTap: () => open(myDomains, 0) },
  {
    text: '等待付款',
    picture: mineIconDomainPay,
    onTap: () => open(myDomains, 1),
    count: ({ ymsl }) => ymsl?.dfk,
  },
  {
    text: '急需续费',
    picture: mineIconDomainRenew,
    onTap: () => open(myDomains, 2),
    count: ({ ymsl }) => ymsl?.jjdq,
  },
  { text: '我的预订', picture: mineIconDomainReserve, onTap: () => open(myBackorders, 0) },
  { text: '我的竞价', picture: mineIconDomainBid, onTap: () => open(myBids, 0) },
  { text: '正在出售', picture: mineIconDomainSale, onTap: () => open(myListings, { data: 0 }) },
  { text: '我的收藏', picture: mineIconDomainCollect, onTap: () => open(collectedDomains) },
  { text: '我的关注', picture: mineIconDomainFocus, onTap: () => open(followedListings) },
];

export const otherMenu = (): readonly MineEntry[] => [
  {
    text: t('安全中心'),
    picture: mineIconOtherCertificate,
    onTap: () => open(securityCenter, { type: 'identify' }),
  },
  {
    text: currentBrand() === 'korvan' ? t('申请发票') : t('申请INVOICE'),
    picture: mineIconOtherInvoice,
    onTap: () => open(applyInvoice, ''),
  },
  {
    text: t('操作保护'),
    picture: mineIconOtherProtect,
    onTap: () => open(securityCenter, { type: 'operate' }),
  },
  { text: t('意见反馈'), picture: mineIconOtherFeedback, onTap: feedback },
  { text: t('关于我们'), picture: mineIconOtherAbout, onTap: () => open(aboutUs) },
  {
    text: `${t('我的')}${shopSign()}`,
    picture: mineIconOtherShop,
    onTap: () => openMenuItem({ link: shopSetting.path }),
  },
];

/** Lets the user choose how to contact the customer service, for example by chat or with a ticket. */
async function feedback(): Promise<void> {
  const kinds: Readonly<Record<string, () => Promise<unknown>>> =
    currentBrand() === 'korvan'
      ? { 在线客服: askOnline, '客服经理(电话)': callManager, 有问必答: openTicket }
      : { 在线客服: showManagerContact, 有问必答: openTicket };
  await (
    await showActionSheet(kinds)
  )?.();
}

const openTicket = () => open(ticketAdd);
const manager = () => user.summary?.kf?.data;

const askOnline = (): Promise<unknown> => {
  const qq = manager()?.qq;
  return qq ? chatWithManager(qq) : showAccountManager();
};
const callManager = (): Promise<unknown> => {
  const phone = manager()?.sj;
  return phone ? openUrl(`tel:${phone}`) : showAccountManager();
};

import type { AccountOverview } from '#/api/account/account';
import type { MenuItem } from '#/api/home';
import { t } from '#/base/i18n';
import { digits } from '#/base/record';
import { currentBrand } from '#/base/settings';
import { open, openAddress, stack, whileOpen } from '#/navigation';
import { certificationAdd, certificationPhone } from '#/pages/certification/routes';
import { settlementList } from '#/pages/settlement/routes';
import { shopSetting } from '#/pages/shops/routes';
import { transferOut } from '#/pages/transfers/routes';
import { showConfirm } from '#/ui';
import { trackEvent } from './analytics';
import { settlementAddress } from './settlement_address';
import { requireSignIn, user } from './user';

const OUT = '/domain/out?data=';

/** Opens an entry of the menus that the server sends. */
export async function openMenuItem({ link }: Pick<MenuItem, 'link'>): Promise<void> {
  const { page } = stack;
  if (link === settlementList.path) return void openAddress(settlementAddress());
  // The page needs more arguments than the link contains. The link has only the number of the tab.
  if (link.includes(OUT)) return void open(transferOut, { index: digits(link.split(OUT)[1]), domains: [] });
  if (link === shopSetting.path) {
    await requireSignIn();
    const missing = missingForShop(await user.getOverview({ loading: '' }));
    if (missing) {
      if (!(await whileOpen(page, showConfirm)(missing.text, missing))) return;
      await missing.certify();
      return user.refreshOverview();
    }
    trackEvent('p6');
  }
  void whileOpen(page, openAddress)(link);
}

/**
 * Returns what the account still needs before it can have a shop. Both brands need a verified identity, and Korvan also
 * needs a verified phone number. Undefined if nothing is missing.
 */
function missingForShop({ sj, rz }: AccountOverview) {
  if (currentBrand() === 'korvan' && !sj)
    return {
      text: t('当前账户未完成手机认证，请您完成手机认证后进行操作！'),
      title: t('温馨提示'),
      ok: t('手机认证'),
      certify: () => open(certificationPhone),
    };
  if (rz !== 1)
    return {
      text: t('当前账户未提交实名认证，或证件已过期，请您先完成实名认证后进行操作！'),
      title: t('实名认证提醒'),
      ok: t('实名认证'),
      certify: () => open(certificationAdd, {}),
    };
  return undefined;
}

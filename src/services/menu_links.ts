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

/** Opens an entry of the server's menus. */
export async function openMenuItem({ link }: Pick<MenuItem, 'link'>): Promise<void> {
  const { page } = stack;
  if (link === settlementList.path) return void openAddress(settlementAddress());
  // The menu names the tab alone.
  if (link.includes(OUT)) return void open(transferOut, { index: digits(link.split(OUT)[1]), domains: [] });
  if (link === shopSetting.path) {
    await requireSignIn();
    const missing = missingForShop(await user.getOverview());
    if (missing) {
      if (!(await whileOpen(page, showConfirm)(missing.text, missing))) return;
      await missing.certify();
      return user.refreshOverview();
    }
    trackEvent('p6');
  }
  void whileOpen(page, openAddress)(link);
}

/** What a shop needs first: a certified phone in Korvan, and a certified identity in both brands. */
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

import type { AccountOverview } from '#/api/account/account';
import type { MenuItem } from '#/api/home';
import { digits } from '#/base/record';
import { flavor } from '#/base/settings';
import { t } from '#/base/texts';
import { open, own, stack, toNamed } from '#/navigation';
import { certificationAdd, certificationPhone } from '#/pages/certification/routes';
import { settlementList } from '#/pages/settlement/routes';
import { shopSetting } from '#/pages/shops/routes';
import { transferOut } from '#/pages/transfers/routes';
import { ask } from '#/ui';
import { settlementAddress } from './settlement_address';
import { traceEvent } from './usage_events';
import { needSignIn, user } from './user';

const OUT = '/domain/out?data=';

/** Opens an entry of the server's menus. */
export async function openMenuItem({ link }: Pick<MenuItem, 'link'>): Promise<void> {
  const { page } = stack;
  if (link === settlementList.path) return void toNamed(settlementAddress());
  // The menu names the tab alone.
  if (link.includes(OUT)) return void open(transferOut, { index: digits(link.split(OUT)[1]), domains: [] });
  if (link === shopSetting.path) {
    await needSignIn();
    const missing = missingForShop(await user.info());
    if (missing) {
      if (!(await own(page, ask)(missing.text, missing))) return;
      await missing.certify();
      return user.refreshOverview();
    }
    traceEvent('p6');
  }
  void own(page, toNamed)(link);
}

/** What a shop needs first: a certified phone in Korvan, and a certified identity in both brands. */
function missingForShop({ sj, rz }: AccountOverview) {
  if (flavor() === 'koRvan' && !sj)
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

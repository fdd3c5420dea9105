import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';

/** Names the domains that an order leaves out because their price is unknown. Empty if there are none. */
export const unpricedNote = (domains: readonly string[]): string =>
  domains.length > 0
    ? t('暂未获取到以下域名的价格，不在本次提交之内：{names}', {
        names: domains.map(toDisplayDomain).join('、'),
      })
    : '';

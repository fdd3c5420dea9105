import { toDisplayDomain } from '#/base/domain_names';
import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import { isPriceKnown } from '#/base/money';
import { toast } from '../basic/screen';

/**
 * Shows a toast and throws `Cancelled` if the price isn't known, because the user must not agree to an unknown price.
 */
export function requirePrice(price: string | number | undefined, domain?: string): void {
  if (isPriceKnown(price)) return;
  toast(
    domain === undefined
      ? t('暂未获取到价格，请稍后再试！')
      : t('暂未获取到域名：{name}的价格，请稍后再试或移除该域名！', { name: toDisplayDomain(domain) }),
  );
  throw new Cancelled();
}

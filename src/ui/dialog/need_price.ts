import { toDisplayDomain } from '#/base/domain_names';
import { Interrupted } from '#/base/failure';
import { isKnown } from '#/base/money';
import { t } from '#/base/texts';
import { toast } from '../basic/screen';

/** Nobody agrees to a price that isn't known: says so, and ends the caller. */
export function needPrice(price: string | number | undefined, domain?: string): void {
  if (isKnown(price)) return;
  toast(
    domain === undefined
      ? t('暂未获取到价格，请稍后再试！')
      : t('暂未获取到域名：{name}的价格，请稍后再试或移除该域名！', { name: toDisplayDomain(domain) }),
  );
  throw new Interrupted();
}

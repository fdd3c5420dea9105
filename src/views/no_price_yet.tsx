import { t } from '#/base/i18n';
import { Text } from '#/ui';

/**
 * Explains in a row why the user can't select the row: its price is unknown, and the user can't agree to an unknown
 * price.
 */
export const NoPriceYet = () => (
  <Text size={12} tone="error-text">
    {t('暂未获取到价格，请稍后再试！')}
  </Text>
);

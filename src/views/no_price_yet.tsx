import { t } from '#/base/i18n';
import { Text } from '#/ui';

/** Says in a row why it can't be selected: the user can't agree to an unknown price. */
export const NoPriceYet = () => (
  <Text size={12} tone="error-text">
    {t('暂未获取到价格，请稍后再试！')}
  </Text>
);

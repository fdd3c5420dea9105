import { t } from '#/base/i18n';
import { formatAmount } from '#/base/money';
import { user } from '#/services/user';
import { Column, Text } from '#/ui';

/** The total price of the selected domains, and the available balance of the account. */
export const SelectedTotal = ({ of: total }: { readonly of: number | undefined }) => (
  <Column align="end">
    <Text size={13}>
      {t('共计：')}
      <Text size={16} tone="error-text" font="figures" bold>
        ￥{formatAmount(total)}
      </Text>
    </Text>
    <Text size={12} tone="subtitle" font="figures">
      {t('可用余额：')}￥{formatAmount(user.summary?.kqian)}
    </Text>
  </Column>
);

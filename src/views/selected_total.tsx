import { t } from '#/base/i18n';
import { user } from '#/services/user';
import { Amount, Column, Text } from '#/ui';

/** The total price of the selected domains, and the available balance of the account. */
export const SelectedTotal = ({ of: total }: { readonly of: number | undefined }) => (
  <Column align="end">
    <Text size={13}>
      {t('共计：')}
      <Amount value={total} tone="error-text" />
    </Text>
    <Text size={12} tone="subtitle">
      {t('可用余额：')}
      <Amount value={user.summary?.kqian} size={12} tone="subtitle" />
    </Text>
  </Column>
);

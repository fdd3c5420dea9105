import { t } from '#/base/i18n';
import { nonBlankLines } from '#/base/plain_text';
import { Text } from '../text/text';

/** Shows how many lines of a text aren't blank. For fields that take one item per line. */
export const LineCount = ({ of: text }: { readonly of: string }) => (
  <Text size={12} tone="subtitle">
    {t('当前共输入')} <Text tone="primary">{nonBlankLines(text).length}</Text> {t('行')}
  </Text>
);

import { t } from '#/base/i18n';
import { nonBlankLines } from '#/base/lines';
import { Text } from '../text/text';

/** Stands below a text that is read line by line: so many have something in them. */
export const LineCount = ({ of: text }: { readonly of: string }) => (
  <Text size={12} tone="subtitle">
    {t('当前共输入')} <Text tone="primary">{nonBlankLines(text).length}</Text> {t('行')}
  </Text>
);

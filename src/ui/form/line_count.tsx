import { filledLines } from '#/base/lines';
import { t } from '#/base/texts';
import { Text } from '../text/text';

/** Stands below a text that is read line by line: so many have something in them. */
export const LineCount = ({ of: text }: { readonly of: string }) => (
  <Text size={12} tone="subtitle">
    {t('当前共输入')} <Text tone="primary">{filledLines(text).length}</Text> {t('行')}
  </Text>
);

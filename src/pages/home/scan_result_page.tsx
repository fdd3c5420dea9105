import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Column, Page, Text } from '#/ui';

/** Shows the text of a scanned code that the app can't use. */
export default page(PageLogic<{ readonly str: string }>, function ScanResultPage({ logic }) {
  return (
    <Page title={t('扫描结果')} white>
      <Column padding={16}>
        <Text size={12} tone="subtitle">
          {logic.args.str}
        </Text>
      </Column>
    </Page>
  );
});

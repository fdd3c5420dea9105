import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Button, Column, EmptyState, Page } from '#/ui';
import { imgNoData } from '#/ui/pictures';

export default page(PageLogic, function UnknownPage({ logic }) {
  return (
    <Page title="404">
      <Column align="center">
        <EmptyState picture={imgNoData} title={t('找不到页面')} text={t('抱歉，您访问的页面不存在')} />
        <Button onTap={() => logic.close()}>{t('返回')}</Button>
      </Column>
    </Page>
  );
});

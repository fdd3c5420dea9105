import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { Card, FormRow, Page } from '#/ui';
import { customerCenter, ticketAdd } from './routes';

export default page(PageLogic, function FeedbackPage() {
  return (
    <Page title={t('求助反馈')}>
      <Card>
        <FormRow label={t('咨询求助')} onTap={() => open(customerCenter)}>
          {t('前往我的客服')}
        </FormRow>
        <FormRow label={t('意见反馈')} onTap={() => open(ticketAdd)}>
          {t('前往有问必答')}
        </FormRow>
      </Card>
    </Page>
  );
});

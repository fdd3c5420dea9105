import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { Page } from '#/ui';
import { DomainPushReceivedLogic, ReceivedPushes } from './received_pushes';

/** The received pushes that a search has found. */
export default page(DomainPushReceivedLogic, function DomainPushReceivedPage({ logic }) {
  return (
    <Page title={t('收到的请求')}>
      <ReceivedPushes logic={logic} />
    </Page>
  );
});

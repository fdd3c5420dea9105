import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { Page } from '#/ui';
import { DomainPushSentLogic, SentPushes } from './sent_pushes';

/** The sent pushes that a search has found. */
export default page(DomainPushSentLogic, function DomainPushSentPage({ logic }) {
  return (
    <Page title={t('发送的请求')}>
      <SentPushes logic={logic} />
    </Page>
  );
});

/*
 * Puts the view of the sent pushes on a page of its own, with logic and content from
 * `sent_pushes`.
 */
import { t } from '#/base/texts';
import { page } from '#/navigation';
import { Page } from '#/ui';
import { DomainPushSentLogic, DomainPushTabSend } from './sent_pushes';

/** The sent pushes with some domains. */
export default page(DomainPushSentLogic, function DomainPushListSendPage({ logic }) {
  return (
    <Page title={t('发送的请求')}>
      <DomainPushTabSend logic={logic} />
    </Page>
  );
});

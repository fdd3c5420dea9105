import type { SiteMessage } from '#/api/messages/site_messages';
import { t, tServer } from '#/base/i18n';
import { parseWebUrl } from '#/base/own_hosts';
import { page, PageLogic } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { Card, Column, followLink, Page, SafeHtml, Text } from '#/ui';

/** Web pages open in the app. Phone numbers, e-mail addresses and links to other apps are opened by the system. */
const follow = (address: string) =>
  URL.canParse(address) && !parseWebUrl(address) ? openUrl(address) : followLink(address);

export default page(PageLogic<SiteMessage>, function SiteMessageDetailPage({ logic: { args: message } }) {
  return (
    <Page title={t('消息详情')}>
      <Card>
        <Column gap={8}>
          <Text size={16} bold>
            {tServer(message.bt)}
          </Text>
          <Text size={12} tone="content" font="figures">
            {message.sj}
          </Text>
          <SafeHtml text={tServer(message.nr)} tone="title" onLink={follow} pictures />
        </Column>
      </Card>
    </Page>
  );
});

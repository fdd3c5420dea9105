import type { SiteMessage } from '#/api/messages/site_messages';
import { webAddress } from '#/base/own_hosts';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { openUrlString } from '#/platform/launcher';
import { Card, Column, followLink, Formatted, Page, Text } from '#/ui';

/** Pages open in the app; a number, an address or a link to another app goes to the system. */
const follow = (address: string) =>
  URL.canParse(address) && !webAddress(address) ? openUrlString(address) : followLink(address);

export default page(PageLogic<SiteMessage>, function SiteMessageDetailPage({ logic: { args: message } }) {
  return (
    <Page title={t('消息详情')}>
      <Card>
        <Column gap={8}>
          <Text size={16} bold>
            {hkString(message.bt)}
          </Text>
          <Text size={12} tone="content" face="figures">
            {message.sj}
          </Text>
          <Formatted text={hkString(message.nr)} tone="title" onLink={follow} pictures />
        </Column>
      </Card>
    </Page>
  );
});

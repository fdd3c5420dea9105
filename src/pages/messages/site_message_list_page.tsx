/*
 * Lists the account's messages in two tabs, unread and read, and lets the user open one with a tap
 * or delete it with a long press. Each tab has its own logic and paged list, while the page's
 * logic owns the tabs and works out their titles.
 */
import { deleteSiteMessages, getSiteMessages, type SiteMessage } from '#/api/messages/site_messages';
import { t, tServer } from '#/base/i18n';
import { Logic, open, page, PageLogic, Tabs } from '#/navigation';
import { action, PagedList, Resource } from '#/state';
import {
  Column,
  confirmAndSend,
  List,
  ListRow,
  Page,
  Row,
  TabView,
  Text,
  useAutoLoad,
  useLongPress,
} from '#/ui';
import { siteMessageDetail } from './routes';

/** The server's values for unread ("0") and read ("1") messages. */
type ReadState = '0' | '1';
/**
 * The position of a state must equal its number, because `titleOf` uses Number(tab) as the index
 * of the tab's logic.
 */
const STATES: readonly ReadState[] = ['0', '1'];
const TITLES: Readonly<Record<ReadState, string>> = { 0: '未读', 1: '已读' };

class SiteMsgTabLogic extends Logic<ReadState> {
  /**
   * The state of the tab is the query, so the same loader serves both lists.
   */
  readonly messages = new PagedList({
    load: getSiteMessages,
    key: ({ id }) => id,
    query: this.args,
  });

  /**
   * The request is passed as a function, so that it is sent only after the user has confirmed. The
   * list is handed over together with it and the text for success.
   */
  @action async remove({ id }: SiteMessage): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('确定要删除该条消息吗？'),
      () => this.whileOpen(deleteSiteMessages)(id),
      this.messages,
      t('删除成功'),
    );
  }
}

export class SiteMessageListLogic extends PageLogic {
  readonly tabs = new Tabs(this, STATES, SiteMsgTabLogic);
  /**
   * The number of read messages. The title of their tab shows this number until the tab has loaded the messages.
   * Undefined if the server doesn't send the number.
   */
  readonly readCount = new Resource({
    // Only the total matters here, so the request asks for a single message of the read state
    // ("1").
    load: async (options) => (await getSiteMessages.with(options)({ page: 1, limit: 1 }, '1')).total,
  });

  titleOf(tab: ReadState): string {
    const messages = this.tabs.logics[Number(tab)]?.messages;
    // A loaded list comes first, so its own total replaces the number loaded in advance. If 12
    // read messages were counted and their tab isn't loaded, the title is "已读(12)". The unread tab
    // has no number until it is loaded.
    const count = messages?.isLoaded ? messages.total : tab === '1' ? this.readCount.value : undefined;
    // Only undefined hides the number, so a count of 0 is shown as "(0)".
    return t(TITLES[tab]) + (count === undefined ? '' : `(${count})`);
  }
}

/** The messages that the registrar has sent to the account. */
export default page(SiteMessageListLogic, function SiteMessageListPage({ logic }) {
  useAutoLoad(logic.readCount);
  return (
    <Page title={t('站内信')}>
      <TabView of={logic.tabs} title={(tab) => logic.titleOf(tab)}>
        {(tab) => (
          <List kind="rows" of={tab.messages} row={(message) => <SiteMsgRow of={message} logic={tab} />} />
        )}
      </TabView>
    </Page>
  );
});

interface RowProps {
  readonly of: SiteMessage;
  /**
   * The logic of the tab that contains the row. It deletes the message, and its state decides the
   * tone of the title: unread messages have the stronger one.
   */
  readonly logic: SiteMsgTabLogic;
}

function SiteMsgRow({ of: message, logic }: RowProps) {
  // A long press also ends with a tap on the row. The row asks `wasLong` before it opens the
  // message, or the details would open on top of the question about deleting.
  const { fingers, wasLong } = useLongPress(() => void logic.remove(message));
  const { bt, lx_txt, sj } = message;
  const title = tServer(bt);
  return (
    <div {...fingers}>
      <ListRow row={message} name={title} onTap={() => !wasLong() && open(siteMessageDetail, message)}>
        <Column gap={6}>
          <Text size={15} bold tone={logic.args === '0' ? 'title' : 'content'}>
            {title}
          </Text>
          <Row justify="space-between" gap={8}>
            <Text size={12} tone="subtitle">
              {tServer(lx_txt)}
            </Text>
            <Text size={12} tone="subtitle" font="figures">
              {sj}
            </Text>
          </Row>
        </Column>
      </ListRow>
    </div>
  );
}

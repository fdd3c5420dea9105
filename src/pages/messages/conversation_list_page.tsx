import {
  type Conversation,
  type ConversationKind,
  getConversations,
  readConversation,
} from '#/api/messages/conversations';
import { getUnreadServiceMessages } from '#/api/messages/site_messages';
import { whenConnected } from '#/api/socket_call';
import { ignoreFailure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { serviceMessagesCounted, SocketEvent } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { openServicePage, serviceAddress } from '#/services/customer_service';
import { clearNotification } from '#/services/notifications';
import { REFRESH_MS, user } from '#/services/user';
import { action, PagedList, state } from '#/state';
import { Button, ConversationRow, htmlToText, Icon, List, Page, Row, showConfirm } from '#/ui';
import { icClearMsg, icKefuAvatar, icNotice, iconSetting } from '#/ui/pictures';
import { conversationDetail, messageSetting } from './routes';

/** The row for the customer service, which isn't a conversation on the message server. */
const SERVICE = 'service';
type ListedConversation = Conversation | typeof SERVICE;

/** The kinds of conversations (`hhlx`) that this app shows. */
const SHOWN = [1, 2];

export class ConversationListLogic extends PageLogic {
  /** The server sends the whole list in one page. */
  readonly conversations = new PagedList<ListedConversation>({
    load: async () => ({ rows: await this.load() }),
    key: (each) => (each === SERVICE ? SERVICE : String(each.id)),
    pageSize: Infinity,
    reloadOn: [serviceMessagesCounted, SocketEvent.connected],
  });
  /** The number of unread messages from the customer service. */
  @state accessor ofService = 0;
  /**
   * Whether `ofService` is up to date because another page has just counted the messages. The next load then doesn't
   * request this number.
   */
  private isCounted = false;
  /**
   * The conversations that `markOthers` has already marked as read. The key is the id of the conversation, the value is
   * the time of its last message.
   */
  private readonly marked = new Map<number, string>();

  override onOpen(): void {
    serviceMessagesCounted.subscribe((count) => {
      this.ofService = count;
      this.isCounted = true;
    }, this.closeSignal);
    this.onVisible(() => this.conversations.isLoaded && this.conversations.refresh());
    this.every(REFRESH_MS, () => user.refresh());
  }

  /** Loads the number of unread messages from the customer service. If the request fails, the previous number stays. */
  private async count(): Promise<void> {
    if (!this.isCounted)
      this.ofService = (await ignoreFailure(this.whileOpen(getUnreadServiceMessages)())) ?? this.ofService;
    this.isCounted = false;
  }

  /** Without a connection, returns the conversations that are already loaded. */
  private async load(): Promise<readonly ListedConversation[]> {
    void this.count();
    const known = this.conversations.rows.filter((each) => each !== SERVICE);
    const { code, data } = await (known.length > 0 ? getConversations() : whenConnected(getConversations));
    const shown = code === 1 ? data.filter(({ hhlx }) => SHOWN.includes(hhlx)) : known;
    if (code === 1) void this.markOthers(data);
    return (await this.hasService()) ? [SERVICE, ...shown] : shown;
  }

  /** Whether the user can open the customer service. Korvan's server sends the address with the account's overview. */
  private async hasService(): Promise<boolean> {
    if (currentBrand() === 'sorvi') return true;
    if (user.isSignedIn && !user.overview) await user.refreshOverview({ login: true });
    return serviceAddress() !== '';
  }

  /**
   * The app hides some kinds of conversations. Marks them as read, because their messages would otherwise always count
   * as unread.
   */
  private async markOthers(all: readonly Conversation[]): Promise<void> {
    for (const { id, hhlx, wds, gxsj } of all) {
      if (SHOWN.includes(hhlx) || wds === 0 || this.marked.get(id) === gxsj) continue;
      this.marked.set(id, gxsj);
      await readConversation(String(hhlx) as ConversationKind, String(id));
    }
  }

  async openConversation(conversation: ListedConversation): Promise<void> {
    if (conversation === SERVICE) return this.whileOpen(openServicePage)();
    const { id, hhmc: title, hhlx } = conversation;
    this.conversations.patch(String(conversation.id), { wds: 0 });
    await this.open(conversationDetail, {
      id: String(id),
      title,
      hhlx: String(hhlx) as ConversationKind,
    });
  }

  @action async clearAll(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您确定要清除所有的消息通知吗?')))) return;
    await clearNotification();
    await this.conversations.refresh();
  }
}

export default page(ConversationListLogic, function ConversationListPage({ logic }) {
  return (
    <Page
      title={t('消息')}
      end={
        <Row gap={14} padding={[0, 16]}>
          <Button variant="bare" label={t('清空')} onTap={() => logic.clearAll()}>
            <Icon of={icClearMsg} size={24} />
          </Button>
          <Button variant="bare" label={t('消息设置')} onTap={() => open(messageSetting)}>
            <Icon of={iconSetting} size={24} />
          </Button>
        </Row>
      }
    >
      <List
        kind="rows"
        of={logic.conversations}
        row={(each) => <ListedConversationRow of={each} logic={logic} />}
      />
    </Page>
  );
});

function ListedConversationRow({
  of: each,
  logic,
}: {
  readonly of: ListedConversation;
  readonly logic: ConversationListLogic;
}) {
  const onTap = () => logic.openConversation(each);
  if (each === SERVICE) {
    const { ofService } = logic;
    const last = ofService > 0 ? t('您有新的信息回复') : '';
    return (
      <ConversationRow
        name={t('小澜(客服)')}
        picture={icKefuAvatar}
        last={last}
        at=""
        unread={ofService}
        onTap={onTap}
      />
    );
  }
  const { hhmc, hhtx, gxnr, gxsj, wds } = each;
  return (
    <ConversationRow
      name={tServer(hhmc)}
      picture={icNotice}
      src={hhtx}
      last={tServer(htmlToText(gxnr?.nr ?? ''))}
      at={gxsj}
      unread={wds}
      onTap={onTap}
    />
  );
}

import { getMessages, type Message, readConversation } from '#/api/messages/conversations';
import { whenConnected } from '#/api/socket_call';
import { Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { SocketEvent } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { derived, PagedList, type Pagination } from '#/state';
import { ChatList, LoadFailed, NoData, Notice, Page, useAutoLoad } from '#/ui';
import { noticeOf } from './notices';
import type { ConversationParams } from './params';

export class ConversationDetailLogic extends PageLogic<ConversationParams> {
  /**
   * The newest message is first. The server decides how many messages a page has. `PagedList` stops loading after a
   * page with fewer rows than `pageSize`, so `pageSize` is 1.
   */
  readonly messages = new PagedList({
    load: (paging: Pagination) => this.load(paging),
    key: ({ id }: Message) => id,
    pageSize: 1,
    reloadOn: [SocketEvent.connected],
  });

  /**
   * The visible messages in reading order: the newest is last. Messages of a kind that the app can't show are left out.
   */
  @derived get shown(): readonly Message[] {
    return this.messages.rows.toReversed().filter(noticeOf);
  }

  async older(): Promise<boolean> {
    await this.messages.loadMore();
    return !this.messages.failed;
  }

  private async load({ page: number }: Pagination) {
    const { id, hhlx } = this.args;
    const { code, msg, data } = await whenConnected(() => getMessages(id, hhlx, number));
    if (code !== 1) throw new Failure(msg || t('当前网络异常，请检查网络状态'));
    // The first page contains the newest messages, so the user has now read the conversation. The server is told only
    // after the messages have loaded, because this request needs a connection.
    if (number === 1) void readConversation(hhlx === '1' ? '1' : '2', id);
    return { rows: data?.data.toReversed() ?? [], total: data?.count || undefined };
  }
}

export default page(ConversationDetailLogic, function ConversationDetailPage({ logic }) {
  const list = logic.messages;
  useAutoLoad(list, true);
  return (
    <Page title={tServer(logic.args.title)} brand loading={list.loading === 'all'}>
      <ChatList
        of={logic.shown}
        row={(message) => <Notice time={message.sj} of={noticeOf(message)!} />}
        onLoadOlder={() => logic.older()}
        empty={
          !list.loading &&
          (list.failed ? (
            <LoadFailed reason={list.failure?.message} onRetry={() => list.refresh()} />
          ) : (
            <NoData />
          ))
        }
      />
    </Page>
  );
});

import { getMessages, type Message, readConversation } from '#/api/messages/conversations';
import { onceConnected } from '#/api/socket_call';
import { Failure } from '#/base/failure';
import { hkString } from '#/base/texts';
import { SocketEvent } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { derived, PagedList, type Paging } from '#/state';
import { LoadFailed, NoData, Notice, Page, Talk, useLoading } from '#/ui';
import { noticeOf } from './notices';
import { ConversationParams } from './params';

export class ConversationDetailLogic extends PageLogic<ConversationParams | undefined> {
  /** A link may name none. */
  readonly conversation = this.args ?? ConversationParams.of({});
  /** The newest first, as its pages come; how long they are is the server's affair. */
  readonly messages = new PagedList({
    load: (paging: Paging) => this.load(paging),
    key: ({ id }: Message) => id,
    size: 1,
    reloadOn: [SocketEvent.connected],
  });

  /** As they are read, the newest last, without those that this app has nothing for. */
  @derived get shown(): readonly Message[] {
    return this.messages.rows.toReversed().filter(noticeOf);
  }

  async older(): Promise<boolean> {
    await this.messages.more();
    return !this.messages.failed;
  }

  private async load({ page: number }: Paging) {
    const { id, hhlx } = this.conversation;
    const { code, data } = await onceConnected(() => getMessages(id, hhlx, number));
    if (code !== 1) throw new Failure();
    // Whoever sees the newest has read it; before there was a line, nobody would have heard of that.
    if (number === 1) void readConversation(hhlx === '1' ? '1' : '2', id);
    return { rows: data?.data.toReversed() ?? [], total: data?.count || undefined };
  }
}

export default page(ConversationDetailLogic, function ConversationDetailPage({ logic }) {
  const list = logic.messages;
  useLoading(list, true);
  return (
    <Page title={hkString(logic.conversation.title)} brand busy={list.loading === 'all'}>
      <Talk
        of={logic.shown}
        row={(message) => <Notice time={message.sj} of={noticeOf(message)!} />}
        onOlder={() => logic.older()}
        empty={!list.loading && (list.failed ? <LoadFailed onRetry={() => list.refresh()} /> : <NoData />)}
      />
    </Page>
  );
});

import type { Topic } from '#/base/topic';
import { operationsDone, recordsChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { watch } from '#/state';
import { currentAccount } from '#/storage';

/**
 * Tells the other browser tabs of the same account about finished orders. Otherwise, their forms would still contain
 * the ordered items, and the user could pay for them again.
 *
 * The browser may discard a tab in the background, and load it again later with its old address. The form in this tab
 * then asks the other tabs for the orders that it has missed. `since` is the time when the old address was written. It
 * is undefined if the page wasn't reloaded, or if it isn't an `OrderPage`.
 */
export function shareOrdersBetweenTabs(since: number | undefined): void {
  const askForMissed = share('operationsDone', operationsDone, since);
  share('recordsChanged', recordsChanged);
  if (since === undefined) return;
  const end = new AbortController();
  const ask = (isFormOpen: boolean) => {
    if (!isFormOpen) return;
    askForMissed();
    end.abort();
  };
  watch(() => stack.page?.ordersBefore !== undefined, ask, end.signal);
}

interface Message<News> {
  readonly uid: string;
  readonly news: News;
  readonly time: number;
  /**
   * Set if another tab has asked for everything that it has missed since this time. Only that tab reads the message.
   */
  readonly since?: number;
}

/**
 * Connects a topic with the same topic in the other browser tabs. Returns a function that asks the other tabs to repeat
 * what they have published after the time `since`.
 */
function share<News>(name: string, topic: Topic<News>, since?: number): () => void {
  const channel = new BroadcastChannel(name);
  const sent: Message<News>[] = [];
  let isFromOtherTab = false;
  topic.subscribe(async (news) => {
    if (isFromOtherTab) return;
    const time = Date.now();
    const message = { uid: await currentAccount.uid(), news, time };
    sent.push(message);
    channel.postMessage(message);
  });
  channel.onmessage = async ({ data }: MessageEvent<Message<News> | { readonly since: number }>) => {
    if (!('news' in data)) {
      const missed = sent.filter(({ time }) => time > data.since);
      for (const message of missed) channel.postMessage({ ...message, since: data.since });
      return;
    }
    if (data.since !== undefined && data.since !== since) return;
    if (data.uid !== (await currentAccount.uid())) return;
    isFromOtherTab = true;
    topic.publish(data.news);
    isFromOtherTab = false;
  };
  return () => channel.postMessage({ since });
}

import type { Topic } from '#/base/topic';
import { operationsDone, recordsChanged } from '#/base/topics';
import { currentAccount } from '#/storage';

/**
 * Tells the other browser tabs of the same account about finished orders. Otherwise, their forms would still contain
 * the ordered items, and the user could pay for them again.
 */
export function shareOrdersBetweenTabs(): void {
  share('operationsDone', operationsDone);
  share('recordsChanged', recordsChanged);
}

function share<News>(name: string, topic: Topic<News>): void {
  const channel = new BroadcastChannel(name);
  let isFromOtherTab = false;
  topic.subscribe(async (news) => {
    if (!isFromOtherTab) channel.postMessage({ uid: await currentAccount.uid(), news });
  });
  channel.onmessage = async ({ data }: MessageEvent<{ readonly uid: string; readonly news: News }>) => {
    if (data.uid !== (await currentAccount.uid())) return;
    isFromOtherTab = true;
    topic.publish(data.news);
    isFromOtherTab = false;
  };
}

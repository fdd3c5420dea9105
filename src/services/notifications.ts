import {
  ArrivedMessage,
  ArrivedMessageAnswer,
  notificationId,
  readAllMessages,
} from '#/api/messages/conversations';
import { readServiceMessages } from '#/api/messages/site_messages';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import type { JsonObject } from '#/base/record';
import { serviceMessagesRead } from '#/base/topics';
import { open } from '#/navigation';
import { ConversationParams } from '#/pages/messages/params';
import { conversationDetail } from '#/pages/messages/routes';
import { host, type LocalNotification } from '#/platform/host';
import { tabPageOpened } from './tab_page_opened';

/** Opens the conversation of a notification that the user has tapped. Waits until the main page is open. */
export async function openMessage(payload: string): Promise<void> {
  log(`点击通知 ${payload}`);
  const message = ArrivedMessage(payload);
  if (!message) return;
  const { hhid: id, bt: title, hhlx } = message;
  await tabPageOpened();
  await open(conversationDetail, ConversationParams.parse({ id, title, hhlx }));
}

/** Shows a notification for a message that the server has pushed. */
export async function showNotification(message: JsonObject): Promise<void> {
  const { data } = ArrivedMessageAnswer.parse(message);
  if (!data) return;
  await notify({
    id: notificationId(data),
    title: data.bt,
    text: data.nr?.nr ?? '',
    payload: JSON.stringify(data),
  });
}

const notify = (notification: Omit<LocalNotification, 'kind'>) =>
  host.notify({ kind: t('系统通知'), ...notification });

/** Shows a notification when a developer taps the button for it on the developer page. */
export async function showTestNotification(): Promise<void> {
  await notify({ id: 10012, title: '本地测试通知', text: '这是一条本地测试通知内容', payload: '' });
  await host.badge({ count: 10 });
}

/** Removes all notifications and marks all messages as read. The user has asked for this, so errors are shown. */
export async function clearNotification(): Promise<void> {
  await host.clearNotifications();
  await readServiceMessages.with({ quiet: false })();
  await host.badge({ count: 0 });
  await readAllMessages();
  serviceMessagesRead.publish();
}

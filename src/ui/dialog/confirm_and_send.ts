import { reloadIfUnknown } from '#/state/reload_if_unknown';
import { showAnswer } from '../text/answer';
import { showConfirm } from './dialog';

interface Answer {
  readonly msg: string;
  readonly code?: number;
}

/**
 * Waits for a request that changes something, shows the server's reply and reloads the page's data. The data also
 * reloads if no reply arrives. Returns the reply.
 *
 *     await sendAndReload(this.whileOpen(renameGroup)(id, name), () => this.groups.refresh());
 */
export async function sendAndReload(
  call: Promise<Answer>,
  reload: () => unknown,
  done?: string,
): Promise<Answer> {
  const answer = await reloadIfUnknown(call, reload);
  showAnswer(answer, done);
  await reload();
  return answer;
}

/**
 * Waits for a request that changes something. If no reply arrives, the page closes with the result `true`, and the
 * previous page shows whether the change was made.
 */
export const closeIfUnknown = <Reply>(
  call: Promise<Reply>,
  page: { close(result: true): void },
): Promise<Reply> => reloadIfUnknown(call, () => page.close(true));

/**
 * Asks for confirmation, sends a request for a row, shows the server's reply and reloads the list. The list also
 * reloads if no reply arrives. Returns false if the user declines or the server refuses.
 *
 *     return confirmAndSend(t('是否取消当前申请？'), () => cancelInvoice(id), this.invoices);
 */
export async function confirmAndSend(
  question: string,
  send: () => Promise<Answer>,
  list: { refresh(): Promise<void> },
  done?: string,
): Promise<boolean> {
  if (!(await showConfirm(question))) return false;
  const { code = 1 } = await sendAndReload(send(), () => list.refresh(), done);
  return code >= 1;
}

import { reloadIfUnknown } from '#/state/reload_if_unknown';
import { showAnswer } from '../text/answer';
import { showConfirm } from './dialog';

/**
 * Asks for confirmation, sends a request for a row, shows the server's reply and reloads the list. The list also
 * reloads if no reply arrives. Returns false if the user declines or the server refuses.
 *
 *     return confirmAndSend(t('是否取消当前申请？'), () => cancelInvoice(id), this.invoices);
 */
export async function confirmAndSend(
  question: string,
  send: () => Promise<{ readonly msg: string; readonly code?: number }>,
  list: { refresh(): Promise<void> },
  done?: string,
): Promise<boolean> {
  if (!(await showConfirm(question))) return false;
  const answer = await reloadIfUnknown(send(), () => list.refresh());
  showAnswer(answer, done);
  await list.refresh();
  return (answer.code ?? 1) >= 1;
}

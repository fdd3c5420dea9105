import { reloadIfUnknown } from '#/state/reload_if_unknown';
import { showAnswer } from '../text/answer';
import { showConfirm } from './dialog';

/**
 * Does something to a row for which one question is enough: asks, sends, says what the server has answered, and loads the
 * list anew, also when no answer came. Answers whether the server has done it.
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

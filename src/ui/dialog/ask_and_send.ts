import { orReload } from '#/state/or_reload';
import { say } from '../text/say';
import { ask } from './dialog';

/**
 * Does something to a row for which one question is enough: asks, sends, says what the server has answered, and loads the
 * list anew, also when no answer came. Answers whether the server has done it.
 *
 *     return askAndSend(t('是否取消当前申请？'), () => cancelInvoice(id), this.invoices);
 */
export async function askAndSend(
  question: string,
  send: () => Promise<{ readonly msg: string; readonly code?: number }>,
  list: { refresh(): Promise<void> },
  done?: string,
): Promise<boolean> {
  if (!(await ask(question))) return false;
  const answer = await orReload(send(), () => list.refresh());
  say(answer, done);
  await list.refresh();
  return (answer.code ?? 1) >= 1;
}

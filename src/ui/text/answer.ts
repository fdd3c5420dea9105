import { t, tServer } from '#/base/i18n';
import { type PageScope, whileOpen } from '#/navigation/page_scope';
import { toast } from '../basic/screen';
import { showAlert, showConfirm } from '../dialog/dialog';
import { hasTags, htmlToText } from './safe_html';

interface Answer {
  readonly msg: string;
  readonly code?: number;
}

/**
 * Returns the text to show for a reply of the server. It may contain HTML. If the server sent no message, returns
 * `done`, or "操作失败" if the code means a failure.
 */
export const answerText = ({ msg, code = 1 }: Answer, done = t('操作成功')): string =>
  tServer(msg).trim() || (code < 1 ? t('操作失败') : done);

/**
 * Shows the result of an operation in a dialog, with a question about the next step. If the page is already closed,
 * shows only the result, and resolves to false.
 */
export async function confirmOrToast(
  page: Pick<PageScope, 'closeSignal'>,
  outcome: string,
  question?: Parameters<typeof showConfirm>[1],
): Promise<boolean> {
  if (!page.closeSignal.aborted) return whileOpen(page, showConfirm)(outcome, question);
  showAnswer({ msg: outcome });
  return false;
}

/**
 * Shows the server's message as a toast. A message with HTML tags is shown in a dialog, so that the user can tap its
 * links.
 */
export function showAnswer(answer: Answer, done?: string): void {
  const text = answerText(answer, done);
  if (hasTags(text)) void showAlert(text, { closesOnLink: true });
  else toast(htmlToText(text));
}

import { t, tServer } from '#/base/i18n';
import type { PageScope } from '#/navigation/page_scope';
import { toast } from '../basic/screen';
import { showAlert, showConfirm } from '../dialog/dialog';

interface Answer {
  readonly msg: string;
  readonly code?: number;
}

/**
 * What the server has answered, in the user's script; it may hold tags. Where the server has no word for it, `done` or that
 * it has failed.
 */
export const answerText = ({ msg, code = 1 }: Answer, done = t('操作成功')): string =>
  tServer(msg).trim() || (code < 1 ? t('操作失败') : done);

/** Says what has become of something, and asks what next. Who has left the page by then only hears it. */
export async function confirmOrToast(
  page: Pick<PageScope, 'closeSignal'>,
  outcome: string,
  question?: Parameters<typeof showConfirm>[1],
): Promise<boolean> {
  if (!page.closeSignal.aborted) return showConfirm(outcome, question);
  showAnswer({ msg: outcome });
  return false;
}

/**
 * Says it for a moment; with tags in it, it stays until it is read, since its links lead on. The page that says it may
 * close right after.
 */
export function showAnswer(answer: Answer, done?: string): void {
  const text = answerText(answer, done);
  if (/<[^>]+>/.test(text)) queueMicrotask(() => void showAlert(text, { closesOnLink: true }));
  else toast(text);
}

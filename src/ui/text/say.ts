import { hkString, t } from '#/base/texts';
import type { Place } from '#/navigation/place';
import { toast } from '../basic/screen';
import { ask, tell } from '../dialog/dialog';

interface Answer {
  readonly msg: string;
  readonly code?: number;
}

/**
 * What the server has answered, in the user's script; it may hold tags. Where the server has no word for it, `done` or that
 * it has failed.
 */
export const said = ({ msg, code = 1 }: Answer, done = t('操作成功')): string =>
  hkString(msg).trim() || (code < 1 ? t('操作失败') : done);

/** Says what has become of something, and asks what next. Who has left the page by then only hears it. */
export async function sayAndAsk(
  page: Pick<Place, 'closed'>,
  outcome: string,
  question?: Parameters<typeof ask>[1],
): Promise<boolean> {
  if (!page.closed.aborted) return ask(outcome, question);
  say({ msg: outcome });
  return false;
}

/**
 * Says it for a moment; with tags in it, it stays until it is read, since its links lead on. The page that says it may
 * close right after.
 */
export function say(answer: Answer, done?: string): void {
  const text = said(answer, done);
  if (/<[^>]+>/.test(text)) queueMicrotask(() => void tell(text, { closesOnLink: true }));
  else toast(text);
}

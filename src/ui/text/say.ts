import { hkString, t } from '#/base/texts';
import { toast } from '../basic/screen';
import { tell } from '../dialog/dialog';

interface Answer {
  readonly msg: string;
  readonly code?: number;
}

/**
 * What the server has answered, in the user's script; it may hold tags. Where the server has no word for it, `otherwise`
 * or whether it was done.
 */
export const said = (
  { msg, code = 1 }: Answer,
  otherwise = code < 1 ? t('操作失败') : t('操作成功'),
): string => hkString(msg).trim() || otherwise;

/**
 * Says it for a moment; with tags in it, it stays until it is read, since its links lead on. The page that says it may
 * close right after.
 */
export function say(answer: Answer, otherwise?: string): void {
  const text = said(answer, otherwise);
  if (/<[^>]+>/.test(text)) queueMicrotask(() => void tell(text, { closesOnLink: true }));
  else toast(text);
}

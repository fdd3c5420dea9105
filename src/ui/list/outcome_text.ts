import type { ServerAnswer } from '#/api/replies';
import { hkString, t } from '#/base/texts';
import type { Outcome } from '#/state/batch_run';
import { said } from '../text/say';

type End = Pick<Outcome<unknown, ServerAnswer>, 'state' | 'result' | 'failure' | 'unclear'>;

/** What there is to say of an item that waits for nothing any more. A success needs no word. */
export function outcomeText({ state, result, failure, unclear }: End): string {
  if (result) return hkString(result.msg) || (result.code < 1 ? t('未知异常,请退出重试') : '');
  const isUnknown = state === 'unknown';
  const heard = countEach((unclear?.answers ?? []).map((answer) => said(answer)));
  return heard || hkString(failure?.message ?? '') || (isUnknown ? t('结果未知') : t('未提交'));
}

/** "已存在(2)，操作成功(1)" */
function countEach(words: readonly string[]): string {
  const counts = new Map<string, number>();
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1);
  return [...counts].map(([word, count]) => `${word}(${count})`).join('，');
}

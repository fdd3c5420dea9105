import type { ServerAnswer } from '#/api/replies';
import { NoResponse } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import type { Outcome } from '#/state/outcomes';
import { answerText } from '../text/answer';

type End = Pick<Outcome<unknown, ServerAnswer>, 'state' | 'result' | 'failure' | 'ambiguous'>;

/** Returns the message for an item whose request has ended. Empty for a success without a message. */
export function outcomeText({ state, result, failure, ambiguous }: End): string {
  if (!result && ambiguous && ambiguous.answers.length > 0)
    return countEach(ambiguous.answers.map((answer) => answerText(answer)));
  const reason = result
    ? tServer(result.msg) || (result.code < 1 ? t('未知异常,请退出重试') : '')
    : tServer(failure?.message ?? '');
  if (state !== 'unknown') return reason || (result ? '' : t('未提交'));
  const saysUnknown = failure instanceof NoResponse && reason;
  return saysUnknown ? reason : [t('结果未知'), reason].filter(Boolean).join('：');
}

/** Counts equal messages, and returns for example "已存在(2)，操作成功(1)". */
function countEach(words: readonly string[]): string {
  const counts = new Map<string, number>();
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1);
  return [...counts].map(([word, count]) => `${word}(${count})`).join('，');
}

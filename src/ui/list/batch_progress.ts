import { t } from '#/base/texts';
import type { BatchRun } from '#/state/batch_run';
import { covered } from '../basic/screen';
import { say } from '../text/say';

/** Covers the pages while a batch is sent, and says how much of it has an answer. */
export function coveredBatch<Item, Result>(text: string, run: BatchRun<Item, Result>): Promise<void> {
  const count = () => run.ended.length;
  const all = run.outcomes.length;
  const words = () => {
    const percent = Math.ceil((count() * 100) / all);
    return percent > 0 ? t('当前进度 {percent}%', { percent }) : text;
  };
  return covered(words, run.send(), () => count() / all);
}

/**
 * Covers the pages while a batch is sent, and says how it went: what the first refusal says or, when all is well, `done`
 * or else the last answer. Failures on the way have been told by then.
 */
export async function batchTold<Item, Result extends { readonly msg: string }>(
  run: BatchRun<Item, Result>,
  done?: string,
  text = t('操作中...'),
): Promise<void> {
  await covered(text, run.send());
  const { outcomes, answered, succeeded } = run;
  const refused = answered.find((outcome) => !succeeded.includes(outcome));
  if (refused) say(refused.result!);
  else if (succeeded.length === outcomes.length) say(done ? { msg: done } : answered.at(-1)!.result!);
}

import { t } from '#/base/texts';
import type { BatchRun } from '#/state/batch_run';
import { covered } from './screen';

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

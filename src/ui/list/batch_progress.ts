import { toDisplayDomain } from '#/base/domain_names';
import { isSource, text } from '#/base/record';
import { t } from '#/base/texts';
import type { BatchProgress } from '#/base/topics';
import type { BatchRun } from '#/state/batch_run';
import { covered, toast } from '../basic/screen';
import { tell } from '../dialog/dialog';
import { plain } from '../text/formatted';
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
  if (run.stopped && run.acted) tellProgress(run.progress());
}

/** Says how many of how many were done, and which may be: where a batch has ended and no page shows that. */
export function tellProgress({ all, done, unknown }: BatchProgress): void {
  const count = t('批量操作共{all}项，已完成{done}项。', { all, done });
  if (done === all) return toast(count);
  const unsure = t('{count}{unit}的结果未知，请先查看是否已成功', { count: unknown.length, unit: t('项') });
  void tell([count, ...(unknown.length > 0 ? [unsure, ...unknown.map(nameOf)] : [])].join('<br>'));
}

/** Items are domains, lines that begin with one, or records with one in `ym`. */
const nameOf = (item: unknown): string =>
  plain(toDisplayDomain(text(isSource(item) ? item.ym : item).split('|')[0]!));

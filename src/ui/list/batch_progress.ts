import { toDisplayDomain } from '#/base/domain_names';
import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import { isJsonObject, text } from '#/base/record';
import type { BatchProgress } from '#/base/topics';
import { type PageScope, whileOpen } from '#/navigation/page_scope';
import { type BatchOptions, BatchRun, type BatchSpec, perItem } from '#/state/batch_run';
import { toast, withLoading } from '../basic/screen';
import { showAlert, showConfirm } from '../dialog/dialog';
import { showAnswer } from '../text/answer';
import { escapeHtml } from '../text/safe_html';

interface Progress {
  readonly percent: number;
  /** The number of items that have succeeded so far. */
  readonly good: number;
  readonly bad: number;
}

/**
 * Sends a batch, and covers the page with a message until the batch has ended. The message is `text` at first. When the
 * first item has ended, the message changes to the result of `progress`.
 */
export function withBatchProgress<Item, Result>(
  text: string,
  run: BatchRun<Item, Result>,
  progress = ({ percent }: Progress) => t('当前进度 {percent}%', { percent }),
): Promise<void> {
  const count = () => run.finished.length;
  const all = run.outcomes.length;
  const words = () => {
    const percent = Math.ceil((count() * 100) / all);
    const good = run.succeeded.length;
    return percent > 0 ? progress({ percent, good, bad: count() - good }) : text;
  };
  return withLoading(words, run.send(), { progress: () => count() / all });
}

interface BatchTexts {
  /** The toast if all items have succeeded. By default it is the server's last message. */
  readonly done?: string;
  /**
   * The toast if some items haven't succeeded. Use it only for `quiet` calls, because all other calls show their own
   * error messages. By default it is the message of the first item that the server refused.
   */
  readonly failed?: string;
  /** The text over the page while the batch is running. There is a default. */
  readonly text?: string;
  /**
   * Returns the toast from the numbers of successful (`good`) and failed (`bad`) items. Replaces `done` and `failed`. If
   * the result of some items is unknown, their number is added.
   */
  readonly summary?: (counts: BatchRun<never, never>['counts']) => string;
}

/**
 * Sends a batch, and covers the page until the batch has ended. Then shows the result.
 *
 * If a request fails, its call shows the error. `quiet` calls don't show errors: set `failed` for them.
 */
export async function runBatch<Item, Result extends { readonly msg: string }>(
  run: BatchRun<Item, Result>,
  { done, failed, text = t('操作中...'), summary }: BatchTexts = {},
): Promise<void> {
  await withLoading(text, run.send());
  const { unknown } = run.counts;
  const more = unknown > 0 ? t('，结果未知{count}项', { count: unknown }) : '';
  if (summary) return run.isUnsent ? undefined : toast(summary(run.counts) + more);
  const { outcomes, answered, succeeded } = run;
  const refused = outcomes.find((outcome) => outcome.result && !succeeded.includes(outcome));
  if (failed && !run.isUnsent && succeeded.length < outcomes.length) return toast(failed);
  if (refused) showAnswer({ ...refused.result!, code: 0 });
  else if (succeeded.length === outcomes.length) showAnswer(done ? { msg: done } : answered.at(-1)!.result!);
  if (run.isIncomplete && !run.isUnsent) reportProgress(run.progress());
}

/**
 * Shows how many items of a batch have succeeded. If some items haven't, also shows the other results, and lists the
 * items with an unknown result and the successful items. For batches without a result page.
 */
export function reportProgress({ all, done, unknown, unsent }: BatchProgress): void {
  const [only] = all.length === 1 ? namesOf(all) : [];
  if (only && done.length > 0) return toast(`${only}：${t('操作成功')}`);
  const failed = unsent.length > 0 ? '未提交' : '操作失败';
  if (only)
    return void showAlert(`${only}：${t(unknown.length > 0 ? '结果未知，请先查看是否已成功' : failed)}`);
  const finished = namesOf(done);
  const count = t('批量操作共{all}项，已完成{done}项。', { all: all.length, done: done.length });
  if (done.length === all.length) return toast(count);
  const refused = all.length - done.length - unknown.length - unsent.length;
  const lines = [
    count,
    refused > 0 && t('{count}项操作失败。', { count: refused }),
    unsent.length > 0 && t('{count}项未提交。', { count: unsent.length }),
    unknown.length > 0 &&
      t('{count}{unit}的结果未知，请先查看是否已成功', { count: unknown.length, unit: t('项') }),
    ...namesOf(unknown),
    finished.length > 0 && t('已完成：'),
    ...finished,
  ];
  void showAlert(lines.filter(Boolean).join('<br>'));
}

/**
 * Returns the domains of items. An item is a domain, a line that starts with a domain, or a record with the domain in
 * `ym` or `domain`. Items without a domain are left out.
 */
const namesOf = (items: readonly unknown[]): readonly string[] =>
  items
    .map((item) => text(isJsonObject(item) ? item.ym || item.domain : item).split('|')[0]!)
    .filter(Boolean)
    .map((name) => escapeHtml(toDisplayDomain(name)));

interface ConfirmAndRunOptions extends BatchTexts, Pick<BatchSpec<never, never>, 'stopAtFailure' | 'signal'> {
  readonly question: string;
  /** The title of the question. By default "提示". */
  readonly title?: string;
}

/**
 * Asks the question, sends one request for each selected row, and shows the result in a toast. Returns the finished run.
 * Rejects with `Cancelled` if the user says no.
 */
export async function confirmAndRun<Row>(
  page: PageScope,
  items: readonly Row[],
  send: (row: Row, options: BatchOptions) => Promise<{ readonly msg: string }>,
  { question, title, stopAtFailure, signal, ...messages }: ConfirmAndRunOptions,
) {
  if (!(await whileOpen(page, showConfirm)(question, { title }))) throw new Cancelled();
  const run = new BatchRun({ items, send: perItem(send), stopAtFailure, signal });
  await runBatch(run, messages);
  return run;
}

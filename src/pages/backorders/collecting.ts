import { collectDrop, type Drop, uncollectDrop } from '#/api/backorders/domains';
import { toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { dropsCollected } from '#/base/topics';
import type { Reply } from '#/network/request';
import { trackEvent } from '#/services/analytics';
import { requireSignIn } from '#/services/user';
import { BatchRun, type PagedList, perItem } from '#/state';
import { toast, withBatchProgress } from '#/ui';

/** Adds domains to the user's collection, or removes them from it. `done` is the toast if all requests succeed. */
export async function collect(domains: readonly string[], collected: boolean, done: string): Promise<void> {
  await requireSignIn();
  const run = new BatchRun<string, Reply>({
    items: domains,
    send: perItem((domain, options) => (collected ? collectDrop : uncollectDrop).with(options)(domain)),
    concurrency: 25,
  });
  await withBatchProgress(t('加载中...'), run);
  const changed = run.succeeded.map(({ item }) => item);
  if (changed.length > 0) dropsCollected.publish({ domains: changed, collected });
  if (collected) for (const _ of changed) trackEvent('domain_order_collect', { label: 'times' });
  const failed = domains.length - changed.length;
  if (!run.isUnsent) toast(failed > 0 ? t('失败{count}条', { count: failed }) : done);
}

/**
 * Updates the stars in a list when any page adds domains to the collection or removes them. `onChange` gets the number
 * of changed rows. The number is negative if the domains were removed.
 */
export function followStars(
  drops: PagedList<Drop, JsonObject>,
  signal: AbortSignal,
  onChange?: (count: number) => void,
): void {
  dropsCollected.subscribe(({ domains, collected }) => {
    const names = new Set(domains.map(toCompareKey));
    const fav = collected ? 1 : 0;
    const isChanged = (row: Drop) => names.has(toCompareKey(row.ym)) && (row.fav === 1) !== collected;
    const count = drops.all.filter(isChanged).length;
    drops.change((rows) => rows.map((row) => (isChanged(row) ? { ...row, fav } : row)));
    onChange?.(collected ? count : -count);
  }, signal);
}

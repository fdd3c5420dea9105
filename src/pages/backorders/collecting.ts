import { addCollect, cancelCollect, type RushDomain } from '#/api/backorders/domains';
import { toCompareKey } from '#/base/domain_names';
import type { Source } from '#/base/record';
import { t } from '#/base/texts';
import { NotifyDomainCollectEvent } from '#/base/topics';
import type { Reply } from '#/network/request';
import { traceEvent } from '#/services/usage_events';
import { checkUserIsLogin } from '#/services/user';
import { BatchRun, each, type PagedList } from '#/state';
import { coveredBatch, toast } from '#/ui';

/** Puts domains by, or takes them out again; says `done` when all of them are. */
export async function collect(domains: readonly string[], collected: boolean, done: string): Promise<void> {
  await checkUserIsLogin();
  const run = new BatchRun<string, Reply>({
    items: domains,
    send: each((domain) => (collected ? addCollect : cancelCollect)(domain)),
    succeeded: ({ code }) => code === 1,
    together: 25,
  });
  await coveredBatch(t('加载中...'), run);
  const changed = run.succeeded.map(({ item }) => item);
  if (changed.length > 0) NotifyDomainCollectEvent.send({ domains: changed, collected });
  if (collected) for (const _ of changed) traceEvent('domain_order_collect', { label: 'times' });
  const failed = domains.length - changed.length;
  if (!run.untouched) toast(failed > 0 ? t('失败{count}条', { count: failed }) : done);
}

/** Keeps the stars of a list right, wherever domains are put by. Gets to know how many of its rows have changed. */
export function followStars(
  drops: PagedList<RushDomain, Source>,
  until: AbortSignal,
  onChange?: (count: number) => void,
): void {
  NotifyDomainCollectEvent.follow(({ domains, collected }) => {
    const names = new Set(domains.map(toCompareKey));
    const fav = collected ? 1 : 0;
    const isChanged = (row: RushDomain) => names.has(toCompareKey(row.ym)) && (row.fav === 1) !== collected;
    const count = drops.all.filter(isChanged).length;
    drops.change((rows) => rows.map((row) => (isChanged(row) ? { ...row, fav } : row)));
    onChange?.(collected ? count : -count);
  }, until);
}

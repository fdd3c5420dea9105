import type { DomainAllListPageParams } from '#/base/filter_params';
import type { Source } from '#/base/record';
import { type FilterJump, NotifyFilterJumpEvent } from '#/base/topics';
import { open } from '#/navigation';
import { advancedFilter } from '#/pages/domain/routes';

/**
 * Opens the filter of one of the user's own lists. It stays open below what it finds, so that going back leads to the
 * same conditions: `show` opens a page for them each time the user applies them.
 */
export async function filterAndShow(
  type: FilterJump['type'],
  filterParams: Source,
  show: (params: DomainAllListPageParams) => unknown,
): Promise<void> {
  const left = new AbortController();
  NotifyFilterJumpEvent.follow((found) => {
    if (found.type === type) show({ returnParams: { map: found.map, list: found.list }, isFilter: true });
  }, left.signal);
  await open(advancedFilter, { type, filterParams, isBackJump: '1' });
  left.abort();
}

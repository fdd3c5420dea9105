import { getReleaseDrafts } from '#/api/auction_releases/releases';
import { missingFrom } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { open, type PageScope, whileOpen } from '#/navigation';
import { showAnswer } from '#/ui';
import type { ReleaseDraftsParams } from './params';
import { releaseDrafts } from './routes';

/**
 * Lets the server check the domains, and opens the page where the user sets up their releases. A line can have more
 * than the domain, such as "a.com|888" with a reserve price.
 */
export async function setUpReleases(
  page: PageScope,
  czfs: ReleaseDraftsParams['czfs'],
  lines: readonly string[],
): Promise<void> {
  const check = whileOpen(page, getReleaseDrafts.with({ loading: '加载中...' }));
  const { data: list, sfsjd, msg } = await check(czfs, lines);
  if (list.length === 0) return showAnswer({ msg }, t('数据异常，请重试'));
  await whileOpen(page, open)(releaseDrafts, { list, czfs, sfsjd, leftOut: missingFrom(list, lines) });
}

import { getReleaseDrafts } from '#/api/auction_releases/releases';
import { t } from '#/base/texts';
import { open } from '#/navigation';
import { say } from '#/ui';
import type { ReleaseDraftsParams } from './params';
import { releaseDrafts } from './routes';

/** Has the server look at domains, or at lines with more than that, and opens the table where the user sets them up. */
export async function setUpReleases(
  czfs: ReleaseDraftsParams['czfs'],
  lines: readonly string[],
  signal: AbortSignal,
): Promise<void> {
  const check = getReleaseDrafts.with({ loading: '加载中...', signal });
  const { data: list, sfsjd, msg } = await check(czfs, lines);
  if (list.length === 0) return say({ msg }, t('数据异常，请重试'));
  await open(releaseDrafts, { list, czfs, sfsjd });
}

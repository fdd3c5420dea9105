import { getReleaseDrafts } from '#/api/auction_releases/releases';
import { eachOnce } from '#/base/each_once';
import { t } from '#/base/texts';
import { open, own, type Place } from '#/navigation';
import { say } from '#/ui';
import type { ReleaseDraftsParams } from './params';
import { releaseDrafts } from './routes';

/** Has the server look at domains, or at lines with more than that, and opens the table where the user sets them up. */
export async function setUpReleases(
  page: Place,
  czfs: ReleaseDraftsParams['czfs'],
  lines: readonly string[],
): Promise<void> {
  const check = own(page, getReleaseDrafts.with({ loading: '加载中...' }));
  const { data: list, sfsjd, msg } = await check(czfs, lines);
  if (list.length === 0) return say({ msg }, t('数据异常，请重试'));
  const wanted = eachOnce(lines, (line) => line.split('|')[0]!);
  const leftOut = wanted.length - eachOnce(list, ({ ym }) => ym).length;
  await own(page, open)(releaseDrafts, { list, czfs, sfsjd, leftOut });
}

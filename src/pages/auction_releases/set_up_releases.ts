import { auctionDomainPublishCheck } from '#/api/auction_releases/releases';
import { t } from '#/base/texts';
import { open } from '#/navigation';
import { say } from '#/ui';
import type { PublishReleaseAuctionParams } from './params';
import { auctionReleasePublishCheck } from './routes';

/** Has the server look at domains, or at lines with more than that, and opens the table where the user sets them up. */
export async function setUpReleases(
  czfs: PublishReleaseAuctionParams['czfs'],
  lines: readonly string[],
  signal: AbortSignal,
): Promise<void> {
  const check = auctionDomainPublishCheck.with({ loading: '加载中...', signal });
  const { data: list, sfsjd, msg } = await check(czfs, lines);
  if (list.length === 0) return say({ msg }, t('数据异常，请重试'));
  await open(auctionReleasePublishCheck, { list, czfs, sfsjd });
}

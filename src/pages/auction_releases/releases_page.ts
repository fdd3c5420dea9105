import type { JsonObject } from '#/base/record';
import type { Page } from '#/navigation';
import ended from './ended_releases_page';
import auctionIng from './running_releases_page';
import releaseIng from './waiting_releases_page';

interface ReleasesArgs {
  readonly type: 'releaseIng' | 'auctionIng' | 'ended';
  /** What is searched among those that are over. */
  readonly params?: JsonObject | null;
}

/** One address for three lists. */
const ReleasesPage: Page<ReleasesArgs, void> = ({ type, params }, entry) => {
  if (type === 'ended') return ended(params ?? {}, entry);
  return (type === 'auctionIng' ? auctionIng : releaseIng)(undefined, entry);
};
export default ReleasesPage;

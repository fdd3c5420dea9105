import type { JsonObject } from '#/base/record';
import type { Page } from '#/navigation';
import ended from './ended_releases_page';
import auctionIng from './running_releases_page';
import releaseIng from './waiting_releases_page';

interface ReleasesArgs {
  readonly type: 'releaseIng' | 'auctionIng' | 'ended';
  /** The filter for the ended releases. The other lists ignore it. */
  readonly params?: JsonObject | null;
}

/** Shows the waiting, the running or the ended releases. The three lists share one path, so `type` selects the list. */
const ReleasesPage: Page<ReleasesArgs, void> = ({ type, params }, entry) => {
  if (type === 'ended') return ended(params ?? {}, entry);
  return (type === 'auctionIng' ? auctionIng : releaseIng)(undefined, entry);
};
export default ReleasesPage;

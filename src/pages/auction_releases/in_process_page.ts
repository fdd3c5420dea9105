import type { Source } from '#/base/record';
import type { Page } from '#/navigation';
import auctionIng from './auction_ing_page';
import ended from './ended_page';
import releaseIng from './release_ing_page';

interface InProcessDomainArgs {
  readonly type: 'releaseIng' | 'auctionIng' | 'ended';
  /** What is searched among those that are over. */
  readonly params?: Source | null;
}

/** One address for three lists. */
const InProcessDomainPage: Page<InProcessDomainArgs, void> = ({ type, params }, entry) => {
  if (type === 'ended') return ended(params ?? {}, entry);
  return (type === 'auctionIng' ? auctionIng : releaseIng)(undefined, entry);
};
export default InProcessDomainPage;

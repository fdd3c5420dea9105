import {
  type Account,
  formatDay,
  formatTime,
  inDays,
  lazyState,
  type Listing,
  toAscii,
  type World,
} from '../../world';

/** The terms of a listing that only its seller sees. */
interface Terms {
  /** The price that the seller paid for the domain. */
  cost: string;
  /** Who pays the fee: "1" the seller, "0" the buyer. */
  fee: string;
  /**
   * "0": no price guarantee. "2": the price is guaranteed until `guaranteedUntil`. "3": the same, but the guarantee is
   * renewed automatically.
   */
  guarantee: string;
  guaranteedUntil: string;
  /** The ids of the groups that contain the listing. */
  groups: readonly string[];
  /** The `uid` of the only account that may buy the domain. "0" means that every account may buy the domain. */
  buyer: string;
  /** The changes of the listing, newest first. */
  readonly log: { readonly sm: string; readonly czsj: string; readonly czip: string }[];
}

export const termsOf = lazyState((listing: Listing): Terms => {
  const isGuaranteed = listing.id % 10 === 0;
  return {
    cost: listing.id % 3 === 0 ? String(Math.floor(listing.price / 4)) : '',
    fee: listing.id % 6 < 2 ? '1' : '0',
    guarantee: isGuaranteed ? '2' : '0',
    guaranteedUntil: isGuaranteed ? formatDay(inDays(12)) : '1970-01-01',
    groups: listing.id % 4 === 0 ? ['1', '2'] : [],
    buyer: listing.id % 17 === 0 ? '100517' : '0',
    log: [{ sm: `发布一口价，价格${listing.price}元`, czsj: formatTime(listing.since), czip: '203.0.113.7' }],
  };
});

export const FEES: Readonly<Record<string, string>> = { 0: '买家承担', 1: '卖家承担' };

export function note(listing: Listing, what: string): void {
  termsOf(listing).log.unshift({ sm: what, czsj: formatTime(), czip: '203.0.113.7' });
}

/** Returns the account's listing with this id. Undefined if it is sold or belongs to another seller. */
export function ownListing(world: World, { uid }: Account, id = ''): Listing | undefined {
  const listing = world.listings.get(Number(id));
  return listing?.seller === uid && listing.state !== 'sold' ? listing : undefined;
}

/** Returns the listing of a domain if it is on sale, from any seller. The name can be in Punycode or in Unicode. */
export const onSale = ({ listings }: World, name: string): Listing | undefined =>
  [...listings.values()].find(({ domain, state }) => state === 'on sale' && domain === toAscii(name));

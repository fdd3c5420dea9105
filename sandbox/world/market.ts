import type { Domain } from './domains';
import type { SeededRandom } from './random';
import { DAY } from './time';

// All amounts in this file are in whole yuan.

/**
 * A listing offers a domain at a fixed price. A domain can have several listings, but only one of them can be on sale.
 */
export interface Listing {
  readonly id: number;
  readonly domain: string;
  /** Whether buyers only see a masked name such as "a***.com". Several listings can have the same masked name. */
  hidden?: boolean;
  readonly seller: number;
  price: number;
  about: string;
  readonly since: number;
  until: number;
  state: 'on sale' | 'taken off' | 'sold';
  /** The `uid`s of the accounts that follow this listing. */
  readonly followers: Set<number>;
  buyer?: number;
  sold?: number;
}

export interface Auction {
  readonly id: number;
  readonly domain: string;
  /** The `uid` of the seller. Undefined if the registrar itself auctions the domain, because it wasn't renewed. */
  readonly seller?: number;
  readonly start: number;
  readonly step: number;
  ends: number;
  /** The last bid is the highest. */
  readonly bids: Bid[];
}

export interface Bid {
  readonly uid: number;
  readonly price: number;
  readonly at: number;
}

/** An expired domain. The registry deletes it at the time `at`. */
export interface Drop {
  readonly id: number;
  readonly domain: string;
  readonly at: number;
  readonly registrar: string;
}

/** An order to register a domain as soon as the registry has deleted it. */
export interface Backorder {
  readonly id: number;
  readonly domain: string;
  readonly uid: number;
  readonly price: number;
  readonly at: number;
  state: 'waiting' | 'caught' | 'missed' | 'in auction';
}

const ABOUTS = ['双拼好记', '行业词，适合建站', '年份久，无历史问题', '可议价', '五数字，无四', ''];
const PRICES = [88, 188, 388, 680, 999, 1500, 2800, 4800, 8800, 16_800, 38_000, 128_000];

export function listing(random: SeededRandom, now: number, id: number, { name, owner }: Domain): Listing {
  const since = now - random.next() * 200 * DAY;
  const base = {
    id,
    domain: name,
    seller: owner,
    price: random.pick(PRICES),
    about: random.pick(ABOUTS),
    since,
    until: since + random.pick([210, 365, 730]) * DAY,
  };
  return { ...base, state: 'on sale', followers: new Set() };
}

export function auction(
  random: SeededRandom,
  now: number,
  id: number,
  domain: string,
  seller?: number,
): Auction {
  const start = random.pick([1, 55, 79, 100, 300]);
  const step = start < 100 ? 10 : 50;
  const bids: Bid[] = [];
  for (let price = start; bids.length < 12 && random.next() < 0.7; price += step * random.whole(1, 4))
    bids.push({ uid: random.whole(110_000, 199_999), price, at: now - (13 - bids.length) * 600_000 });
  return { id, domain, seller, start, step, ends: now + random.next() ** 2 * 5 * DAY, bids };
}

import type { SeededRandom } from './random';
import { DAY } from './time';

/** An entry in the account's history of payments. Amounts are in fen (1/100 yuan). */
export interface Movement {
  readonly id: number;
  readonly at: number;
  readonly kind: number;
  readonly amount: number;
  /** The balance after this movement. */
  readonly balance: number;
  readonly about: string;
  readonly domain: string;
  /** Whether the account has got this payment back. */
  isRefunded?: boolean;
}

export const MOVEMENTS: Readonly<Record<number, string>> = {
  1: '充值',
  2: '域名注册',
  3: '域名续费',
  4: '购买域名',
  5: '出售域名',
  6: '竞价扣款',
  7: '提现',
  8: '新注期删除',
  9: '账户划转',
  10: '信用额度',
};

/** Money that is frozen until something ends, such as an auction. The amount is in fen (1/100 yuan). */
export interface Freeze {
  readonly id: number;
  readonly at: number;
  readonly kind: string;
  readonly amount: number;
  readonly about: string;
  readonly domain: string;
}

/** A coupon that takes `value` yuan off a price of at least `minimum` yuan. */
export interface Coupon {
  readonly id: number;
  readonly name: string;
  readonly value: number;
  readonly minimum: number;
  readonly from: number;
  readonly until: number;
  used?: number;
}

/** Creates movements that lead to the current balance, newest first. */
export function movements(
  random: SeededRandom,
  balance: number,
  names: readonly string[],
  now: number,
): Movement[] {
  const all: Movement[] = [];
  let [after, at] = [balance, now - 3_600_000];
  for (let id = 900; id > 0; id--) {
    const earns = after > 400_000 ? random.next() < 0.35 : random.next() < 0.1;
    const kind = earns ? random.pick([1, 5]) : random.pick([2, 2, 3, 3, 3, 4, 6, 7]);
    const amount =
      (earns ? 1 : -1) * (kind === 1 ? random.whole(1, 30) * 10_000 : random.whole(29, 990) * 100);
    const domain = kind === 1 || kind === 7 ? '' : random.pick(names);
    const about = `${MOVEMENTS[kind]} ${domain}`.trim();
    const movement = { id, at, kind, amount, balance: after, about, domain };
    if (kind === 3 && id % 9 === 0) {
      // A renewal that has failed, and its refund. Together, they don't change the balance.
      const refund = { ...movement, amount: -amount, about: `退款 ${about}` };
      all.push(refund, { ...movement, balance: after + amount, isRefunded: true });
    } else {
      all.push(movement);
      after -= amount;
    }
    at -= random.next() * 0.8 * DAY;
  }
  return all;
}

export function freezes(
  random: SeededRandom,
  frozen: number,
  names: readonly string[],
  now: number,
): Freeze[] {
  const parts = [0.5, 0.3, 0.2].map((part) => Math.round((frozen * part) / 100) * 100);
  return parts.map((amount, i) => {
    const kind = ['竞价冻结', '预订冻结', '中介冻结'][i]!;
    const domain = random.pick(names);
    return { id: i + 1, at: now - (i + 1) * 0.7 * DAY, kind, amount, about: `${kind} ${domain}`, domain };
  });
}

export const coupons = (now: number): Coupon[] =>
  [
    ['注册满减券', 10, 100, 20],
    ['续费满减券', 20, 200, 45],
    ['交易手续费券', 50, 1000, 3],
    ['生日礼券', 30, 100, -12],
    ['生日礼券', 30, 100, 12],
    ['续费满减券', 20, 200, 90],
  ].map(([name, value, minimum, left], i) => ({
    id: i + 1,
    name: String(name),
    value: Number(value),
    minimum: Number(minimum),
    from: now - 40 * DAY,
    until: now + Number(left) * DAY,
  }));

export const yuan = (hundredths: number): string => (hundredths / 100).toFixed(2);

import { domainName } from './names';
import type { SeededRandom } from './random';
import { DAY } from './time';

/** The states of a domain with their labels, by the code that replies have in `zt`. */
export const STATES: Readonly<Record<number, string>> = {
  0: '正常',
  8: '正在注册',
  9: '注册失败',
  53: '已锁定',
  77: 'PUSH中',
  88: '转出中',
  99: '转入原注册商',
  100: '待付款',
  456: '欠款锁定',
  999: '其它',
};

export interface Domain {
  readonly id: number;
  readonly name: string;
  /** The `uid` of the owner. */
  owner: number;
  /** The state of the domain: a key of `STATES`. */
  state: number;
  registered: number;
  expires: number;
  /** When the domain came into the account. */
  received: number;
  registrar: string;
  /** The ids of the domain's group and registrant template. 0 means none. */
  group: number;
  template: number;
  dns: readonly string[];
  remark: string;
  remarked: number;
  /**
   * The operation that is running for this domain: a renewal, a change of the registrant, or a change of the registry
   * interface.
   */
  busy?: 'renewal' | 'registrant' | 'registrar';
  /** Whether the owner has decided not to renew the domain. */
  abandoned: boolean;
  protected: boolean;
  /** Whether DNS resolution is paused. */
  paused: boolean;
  /**
   * Set when the domain has left the account. The reasons: 1 expired, 2 returned soon after its registration, 9
   * registration failed, 88 transferred out, 99 back to the former registrar.
   */
  gone?: { readonly at: number; readonly reason: 1 | 2 | 9 | 88 | 99 };
}

export const REGISTRARS = ['本站注册商', '云海注册', '北辰网络', '青石数据'];
export const DNS = ['ns1.sandbox.example', 'ns2.sandbox.example'];
const REMARKS = ['重点推广', '朋友寄卖', '等客户回复', '三月到期再议', '可议价', '自用', '备案中', '勿动'];

const YEAR = 365 * DAY;

/** The default values of a domain. */
export const DEFAULT_DOMAIN = {
  state: 0,
  registrar: REGISTRARS[0]!,
  group: 0,
  template: 1,
  dns: DNS,
  remark: '',
  abandoned: false,
  protected: false,
  paused: false,
} as const;

/** Returns a random domain with plausible dates and states. */
export function randomDomain(random: SeededRandom, now: number): Partial<Domain> & { readonly name: string } {
  const state = Number(
    random.weighted({ 0: 910, 8: 6, 9: 4, 53: 12, 77: 8, 88: 12, 99: 4, 100: 32, 456: 6, 999: 2 }),
  );
  const young = state === 100 || state === 8 || random.next() < 0.02;
  const registered = now - (young ? random.next() * 4 : random.whole(10, 4000) + random.next()) * DAY;
  const paidFor = young ? 1 : Math.ceil((now - registered) / YEAR) + random.whole(0, 2);
  // A few domains have expired up to 60 days ago. In the first 30 days they can still be renewed, after that only
  // redeemed.
  const late = !young && random.next() < 0.05;
  const expires = late ? now - random.next() * 60 * DAY : registered + paidFor * YEAR;
  return {
    name: domainName(random),
    state,
    registered,
    expires,
    received: young ? registered : now - random.next() * Math.min(900 * DAY, now - registered),
    registrar: random.next() < 0.75 ? REGISTRARS[0]! : random.pick(REGISTRARS),
    group: random.next() < 0.6 ? 0 : random.whole(1, 6),
    template: random.whole(1, 3),
    remark: random.next() < 0.06 ? random.pick(REMARKS) : '',
    remarked: now - random.next() * 200 * DAY,
    busy: random.next() < 0.02 ? random.pick(['renewal', 'registrant', 'registrar']) : undefined,
    abandoned: random.next() < 0.02,
    protected: random.next() < 0.08,
    paused: random.next() < 0.01,
  };
}

import { domainName } from './names';
import type { SeededRandom } from './random';
import { DAY } from './time';

/** Where a domain stands with the registrar, as `zt` says it. */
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
  /** In ASCII. */
  readonly name: string;
  /** The account that holds it. */
  owner: number;
  /** One of `STATES`. */
  state: number;
  registered: number;
  expires: number;
  /** When it came into the account. */
  received: number;
  registrar: string;
  /** The ids of its group and of its registrant template; 0 is none. */
  group: number;
  template: number;
  dns: readonly string[];
  remark: string;
  remarked: number;
  /** What is under way with it. */
  busy?: 'renewal' | 'registrant' | 'registrar';
  /** Its owner won't renew it. */
  abandoned: boolean;
  protected: boolean;
  /** Its names are not resolved at present. */
  paused: boolean;
  /** Set once it has left the account: 1 expired, 2 given back, 88 transferred out, 99 back to the former registrar, 9 never registered. */
  gone?: { readonly at: number; readonly reason: 1 | 2 | 9 | 88 | 99 };
}

export const REGISTRARS = ['本站注册商', '云海注册', '北辰网络', '青石数据'];
export const DNS = ['ns1.sandbox.example', 'ns2.sandbox.example'];
const REMARKS = ['重点推广', '朋友寄卖', '等客户回复', '三月到期再议', '可议价', '自用', '备案中', '勿动'];

const YEAR = 365 * DAY;

/** What most domains of a trader are like. */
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

/** A domain as one of a few thousand. */
export function randomDomain(random: SeededRandom, now: number): Partial<Domain> & { readonly name: string } {
  const state = Number(
    random.weighted({ 0: 910, 8: 6, 9: 4, 53: 12, 77: 8, 88: 12, 99: 4, 100: 32, 456: 6, 999: 2 }),
  );
  const young = state === 100 || state === 8 || random.next() < 0.02;
  const registered = now - (young ? random.next() * 4 : random.whole(10, 4000) + random.next()) * DAY;
  const paidFor = young ? 1 : Math.ceil((now - registered) / YEAR) + random.whole(0, 2);
  // A few are over already: kept for a month, and then open to redemption for another.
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

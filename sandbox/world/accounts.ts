import type { Conversation } from './messages';
import type { Coupon, Freeze, Movement } from './money';
import { type SavedSearch, savedSearches } from './searches';
import type { Ticket } from './tickets';

/** What the sandbox sends to every phone and every e-mail address. */
export const CODE = '123456';

export interface Account {
  readonly uid: number;
  /** With what the user signs in. */
  readonly name: string;
  /** What apps send in place of the password. */
  password: string;
  email: string;
  phone: string;
  /** The holder, once certified. */
  holder: string;
  /** In hundredths of a yuan. */
  balance: number;
  frozen: number;
  points: number;
  /** Sensitive operations wait until the user has unlocked them; "unset" until the user has chosen how. */
  protection: 'on' | 'off' | 'unset';
  /** Resells domains, and may bid at the amount that is really paid. */
  isAgent: boolean;
  /** Sign-ins have to be confirmed on a web page. */
  confirmsSignIn: boolean;
  /** A code to its phone signs in as well; and the code of an authenticator is wanted too. */
  phoneSignsIn: boolean;
  wantsMfa: boolean;
  /** What the device keeps on which a fingerprint lifts the protection. */
  quickKey: string;
  /** The keys that fingerprints unlock on the user's devices, by credential. */
  readonly fingerprints: Map<string, Fingerprint>;
  readonly groups: Map<number, Group>;
  readonly templates: Map<number, Template>;
  /** The newest first. */
  movements: Movement[];
  freezes: Freeze[];
  coupons: Coupon[];
  tickets: Ticket[];
  readonly searches: SavedSearch[];
  /** The drops that it has put by, and since when. */
  readonly collected: Map<string, number>;
  /** Its remarks on domains of others. */
  readonly notes: Map<string, string>;
  nickname: string;
  conversations: readonly Conversation[];
  /** Unread messages of the customer service. */
  fromService: number;
  /** Which kinds of notices it gets. */
  readonly notices: readonly {
    readonly id: number;
    readonly name: string;
    readonly about: string;
    on: boolean;
  }[];
}

interface Fingerprint {
  readonly id: number;
  readonly device: string;
  readonly publicKey: string;
}

export interface Group {
  readonly id: number;
  name: string;
  remark: string;
  /** Buyers see it in the seller's shop. */
  shown: boolean;
  order: string;
  readonly added: number;
}

interface Template {
  readonly id: number;
  readonly name: string;
  readonly holder: string;
  readonly company: boolean;
}

/** The password of every account. */
export const PASSWORD = 'sandbox';

/** `trader` has the domains; the other two share its phone. */
export const ACCOUNTS = [
  { uid: 100168, name: 'trader', balance: 1_286_450, frozen: 68_000, points: 3260 },
  { uid: 100517, name: 'trader_shop', balance: 52_000, frozen: 0, points: 120 },
  { uid: 103942, name: 'trader_old', balance: 0, frozen: 0, points: 0 },
] as const;

const GROUPS = ['精品双拼', '数字域名', '出售中', '自用站点', '客户代持', '待整理'];
const TEMPLATES = ['本人', '沙盒网络有限公司', '合伙人'];

const NOTICES = [
  ['竞价通知', '出价被超越、竞价结束时提醒'],
  ['预订通知', '预订结果出来时提醒'],
  ['活动通知', '平台活动与优惠'],
  ['交易通知', '域名售出、PUSH 时提醒'],
] as const;

export function account(
  base: Pick<Account, 'uid' | 'name' | 'balance' | 'frozen' | 'points'>,
  password: string,
  now: number,
): Account {
  const groups = GROUPS.map((name, i): [number, Group] => [
    i + 1,
    { id: i + 1, name, remark: '', shown: i % 2 === 0, order: String(i), added: now - (i + 3) * 4e9 },
  ]);
  const templates = TEMPLATES.map((name, i): [number, Template] => [
    i + 1,
    { id: i + 1, name, holder: i === 1 ? name : '沙小盒', company: i === 1 },
  ]);
  return {
    ...base,
    password,
    email: `${base.name}@sandbox.example`,
    phone: '13800000168',
    holder: '沙小盒',
    isAgent: false,
    protection: 'off',
    confirmsSignIn: false,
    phoneSignsIn: true,
    wantsMfa: false,
    quickKey: '',
    fingerprints: new Map(),
    groups: new Map(groups),
    templates: new Map(templates),
    movements: [],
    freezes: [],
    coupons: [],
    tickets: [],
    searches: savedSearches(),
    collected: new Map(),
    notes: new Map(),
    nickname: base.name,
    conversations: [],
    fromService: 0,
    notices: NOTICES.map(([name, about], i) => ({ id: i + 1, name, about, on: i !== 2 })),
  };
}

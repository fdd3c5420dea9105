import type { Conversation } from './messages';
import type { Coupon, Freeze, Movement } from './money';
import { type SavedSearch, savedSearches } from './searches';
import type { Ticket } from './tickets';

/** The verification code of every text message and e-mail. */
export const CODE = '123456';

export interface Account {
  readonly uid: number;
  /** The sign-in name. */
  readonly name: string;
  /** The password digest, as apps send it. */
  password: string;
  email: string;
  phone: string;
  /** The name of the certified owner. Empty until the account is certified. */
  holder: string;
  /** The balance in fen (1/100 yuan). `frozen` is in fen, too. */
  balance: number;
  frozen: number;
  points: number;
  /**
   * Whether operation protection is on. While it is on, sensitive operations are refused until the user unlocks them.
   * "unset" means that the user hasn't chosen a method yet.
   */
  protection: 'on' | 'off' | 'unset';
  /** Whether this is a gold account, the kind of account that agents have. */
  isAgent: boolean;
  /** Whether the user has to confirm sign-ins on a web page. Sign-ins with a code need no confirmation. */
  confirmsSignIn: boolean;
  /** Whether the user can sign in with an SMS code. */
  phoneSignsIn: boolean;
  /** Like `confirmsSignIn`, but the web page also asks for the code of the authenticator. */
  wantsMfa: boolean;
  /**
   * The device's key for unlocking operation protection by fingerprint. Empty if unlocking by fingerprint is switched
   * off.
   */
  quickKey: string;
  /** The keys for signing in by fingerprint, by credential id. */
  readonly fingerprints: Map<string, Fingerprint>;
  readonly groups: Map<number, Group>;
  readonly templates: Map<number, Template>;
  /** The payment history of the account, newest entry first. */
  movements: Movement[];
  freezes: Freeze[];
  coupons: Coupon[];
  tickets: Ticket[];
  readonly searches: SavedSearch[];
  /** The expiring domains that the user has saved, each with the time when it was saved. */
  readonly collected: Map<string, number>;
  /** The user's remarks on domains of other accounts, by domain. */
  readonly notes: Map<string, string>;
  nickname: string;
  conversations: readonly Conversation[];
  /** The number of unread messages from customer service. */
  fromService: number;
  /** The kinds of notifications, each switched on or off. */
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
  /** Whether the group is visible in the seller's shop. */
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

export const PASSWORD = 'sandbox';

/** `trader` owns the domains. All three accounts have the same phone number. */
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

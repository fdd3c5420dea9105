import { parseAmount } from '#/base/money';
import { amount, type Infer, int, orEmpty, record, text } from '#/base/record';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';

/** Balances as the server writes them: in all `zqian`, frozen `dqian`, available `kqian`, and points `jf`. */
export const Balances = record({
  zqian: text,
  dqian: text,
  jf: text,
  agentid: text,
  pt: text,
  tghm: text,
  whatsapp: text,
  kqian: text,
  /** Waits for the verification of a recharge. */
  jdqian: text,
  kjsqian: text,
});
export type Balances = Infer<typeof Balances>;

/** The amount of which the user is reminded. */
export const unprovenAmount = ({ jdqian }: Pick<Balances, 'jdqian'>): number => parseAmount(jdqian);

/** With a code below 1 nobody is signed in. */
export const SignInState = record({
  code: int,
  msg: text,
  qian: (value, source) => orEmpty(Balances)(int(source.code) > 0 && value),
});

export const getSignInState = call('user_zh/islogin', {
  quiet: true,
  returnRefusal: true,
  fields: () => ({ _: Date.now() }),
  reply: SignInState.parse,
});

/** How many domains are the user's, wait for payment, are in auction, on sale, about to expire, and ordered. */
export const DomainCounts = record({ wdym: int, dfk: int, jjz: int, csz: int, jjdq: int, ydz: int });

/** The signed-in account at a glance. */
export const AccountOverview = record({
  /** 1 for an agent. */
  isdl: int,
  /** 1 when the identity document must be renewed. */
  isgxsfz: int,
  /** Spent so far. */
  xfqian: text,
  nlsl: int,
  /** When the membership `ishy` ends. */
  hydqsj: text,
  czqian: text,
  kqian: text,
  /** 1 when the real name `rzxm` is certified. */
  rz: int,
  rzxm: text,
  isqydp: int,
  ishy: int,
  sjdl: int,
  /** The account's name. */
  zh: text,
  baohu: int,
  msgsl: int,
  uid: int,
  /** The balance, of which `dqian` is frozen. */
  zqian: text,
  ymsl: DomainCounts,
  /** The verified phone number. */
  sj: text,
  /** Points. */
  jf: int,
  gzsl: int,
  dqian: text,
  /** Coupons. */
  yhqsl: int,
  /** The address of the customer service. */
  kefudz: text,
});
export type AccountOverview = Infer<typeof AccountOverview>;

export const getAccountOverview = call('user_main/app_index', {
  quiet: true,
  reply: dataOf(AccountOverview),
});

/** What is set and certified for the account: 1 is yes. */
export const AccountSettings = record({
  baohu: int,
  czqian: amount,
  dqian: amount,
  hydqsj: text,
  /** A gold senior member. */
  isdl: int,
  /** A senior member. */
  ishy: int,
  jf: int,
  kqian: amount,
  msg: text,
  /** The holder's name `rzxm`. */
  rz: int,
  rzxm: text,
  uid: text,
  xfqian: amount,
  /** The account's e-mail address. */
  zh: text,
  zqian: amount,
  /** The national network identity, which `gjrz_iskq` offers. */
  gjisrz: int,
  gjrz_iskq: int,
  /** A bound WeChat account. */
  wxrz: int,
  /** A bound authenticator. */
  mfabd: int,
  /** Sign-in by SMS code to the phone `sj`. */
  sjdl: int,
  /** Confirmation of each sign-in. */
  dlyz: int,
  sj: text,
});

export const getAccountSettings = call('user_main/u_info', { reply: dataOf(AccountSettings) });

/** The account's manager at the registrar. */
export const AccountManager = record({ qq: text, sj: text, xm: text });
export const AccountManagerAnswer = record({ data: AccountManager });

export const AccountSummary = record({
  baohu: int,
  /** Frozen. */
  dqian: amount,
  /** Available. */
  kqian: amount,
  zqian: amount,
  /** 1 for a senior member, 2 when that has ended at `hydqsj`. */
  hy: int,
  hydqsj: text,
  uid: text,
  /** The certified name. */
  rzxm: text,
  zhmc: text,
  rz: text,
  sj: text,
  kf: AccountManagerAnswer,
  isjpdp: text,
});
export type AccountSummary = Infer<typeof AccountSummary>;

export const isTopSeller = ({ isjpdp }: Pick<AccountSummary, 'isjpdp'>): boolean => isjpdp === '1';

export const getAccountSummary = call('user_main/index_data', {
  quiet: true,
  reply: answerWith(AccountSummary).parse,
});

/** Frozen, spent, recharged, available, and in all. */
export const BalanceAnswer = record({
  code: int,
  msg: text,
  dqian: text,
  xfqian: text,
  czqian: text,
  kqian: text,
  zqian: text,
});

export const getBalance = call('user_zh/get_yue', { reply: BalanceAnswer.parse });

/** Whom the user can ask: name, phone and QQ number, pictures of the QR codes, and what holds for everybody. */
export const ServiceContact = record({
  sj: text,
  qq: text,
  xm: text,
  wxewm: text,
  qqewm: text,
  mrqq: text,
  mrdh: text,
});
export type ServiceContact = Infer<typeof ServiceContact>;

/** Its digits in groups, unless it has some of its own, as "010-88886666". */
export const formatPhone = ({ sj }: Pick<ServiceContact, 'sj'>): string =>
  sj
    .replace(/\s/g, '')
    .replace(/^(\d{3})(\d{1,4})(\d*)$/, '$1 $2 $3')
    .trim();

export const getServiceContact = call('user_zh/kefu', {
  quiet: true,
  reply: answerWith(ServiceContact).parse,
});

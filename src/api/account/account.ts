import { parseAmount } from '#/base/money';
import { amount, type Infer, int, type JsonObject, orEmpty, record, text } from '#/base/record';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';

/** The balances of an account: total `zqian`, frozen `dqian`, available `kqian`, and points `jf`. */
export const Balances = record({
  zqian: text,
  dqian: text,
  jf: text,
  agentid: text,
  pt: text,
  tghm: text,
  whatsapp: text,
  kqian: text,
  /** Recharged money that is frozen until the user has verified the recharge. */
  jdqian: text,
  kjsqian: text,
});
export type Balances = Infer<typeof Balances>;

/**
 * Returns the recharged money that is frozen until the user confirms that the payment was theirs. If the amount is
 * above 0, the app shows a reminder.
 */
export const unprovenAmount = ({ jdqian }: Pick<Balances, 'jdqian'>): number | undefined =>
  parseAmount(jdqian);

/** If `code` is below 1, no user is signed in, and all balances are empty. */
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

/**
 * How many domains an account has: owned `wdym`, waiting for payment `dfk`, in auction `jjz`, on sale `csz`, expiring
 * soon `jjdq`, and backordered `ydz`.
 */
export const DomainCounts = record({ wdym: int, dfk: int, jjz: int, csz: int, jjdq: int, ydz: int });

export const AccountOverview = record({
  /** 1 for an agent. Every gold account is an agent. */
  isdl: int,
  /** 1 if the user must upload their identity document again. */
  isgxsfz: int,
  /** How much money the user has spent so far. */
  xfqian: text,
  nlsl: int,
  /** When the senior membership ends. `ishy` is 1 while the membership lasts. */
  hydqsj: text,
  czqian: text,
  kqian: text,
  /** 1 if the real name `rzxm` is certified. */
  rz: int,
  rzxm: text,
  isqydp: int,
  ishy: int,
  sjdl: int,
  /** The account name. */
  zh: text,
  baohu: int,
  msgsl: int,
  uid: int,
  /** The total balance. `dqian` is the frozen part. */
  zqian: text,
  ymsl: DomainCounts,
  /** The verified phone number. */
  sj: text,
  /** How many points the user has. */
  jf: int,
  gzsl: int,
  dqian: text,
  /** The number of coupons. */
  yhqsl: int,
  /** The web address of the customer service. */
  kefudz: text,
});
export type AccountOverview = Infer<typeof AccountOverview>;

export const getAccountOverview = call('user_main/app_index', {
  quiet: true,
  reply: dataOf(AccountOverview),
});

/** The settings and certifications of the account. In fields such as `isdl`, 1 means yes. */
export const AccountSettings = record({
  baohu: int,
  czqian: amount,
  dqian: amount,
  hydqsj: text,
  /** Whether the user is a gold member. */
  isdl: int,
  /** Whether the user is a senior member. */
  ishy: int,
  jf: amount,
  kqian: amount,
  msg: text,
  /** Whether the real name `rzxm` is certified. */
  rz: int,
  rzxm: text,
  uid: text,
  xfqian: amount,
  /** The e-mail address of the account. */
  zh: text,
  zqian: amount,
  /**
   * Whether the user has proved their identity with the national identity app. `gjrz_iskq` says whether the server
   * offers this.
   */
  gjisrz: int,
  gjrz_iskq: int,
  /** Whether a WeChat account is bound. */
  wxrz: int,
  /** Whether an authenticator is bound. */
  mfabd: int,
  /** Whether the user can sign in with an SMS code that is sent to the phone `sj`. */
  sjdl: int,
  /** Whether the user must confirm each sign-in. */
  dlyz: int,
  sj: text,
});

export const getAccountSettings = call('user_main/u_info', { reply: dataOf(AccountSettings) });

/** The employee of the registrar who looks after the user: QQ number `qq`, phone `sj`, and name `xm`. */
export const AccountManager = record({ qq: text, sj: text, xm: text });
export const AccountManagerAnswer = record({ data: AccountManager });

export const AccountSummary = record({
  baohu: int,
  /** The frozen money. */
  dqian: amount,
  /** The available money. */
  kqian: amount,
  zqian: amount,
  /** 1: senior member. 2: the senior membership ended at `hydqsj`. */
  hy: int,
  hydqsj: text,
  uid: text,
  /** The certified real name. */
  rzxm: text,
  zhmc: text,
  rz: text,
  sj: text,
  kf: AccountManagerAnswer,
  /** "1" if the user has a gold shop. */
  isjpdp: text,
});
export type AccountSummary = Infer<typeof AccountSummary>;

export const isTopSeller = ({ isjpdp }: Pick<AccountSummary, 'isjpdp'>): boolean => isjpdp === '1';

export const getAccountSummary = call('user_main/index_data', {
  canRetry: true,
  quiet: true,
  reply: answerWith(AccountSummary).parse,
});

/**
 * The balances of the account: frozen `dqian`, spent `xfqian`, recharged `czqian`, available `kqian`, and total
 * `zqian`.
 */
export const BalanceAnswer = record({
  code: int,
  msg: text,
  dqian: text,
  xfqian: text,
  czqian: text,
  kqian: text,
  zqian: text,
});

/**
 * Fails if the reply contains no available balance. Otherwise, the app would treat the balance as empty, and ask the
 * user to recharge.
 */
export const getBalance = call('user_zh/get_yue', {
  canRetry: true,
  reply: Object.assign((json: JsonObject) => BalanceAnswer.parse(json), {
    isComplete: ({ kqian }: JsonObject) => amount(kqian) !== undefined,
  }),
});

/**
 * How the user reaches the customer service: phone `sj`, QQ number `qq`, and the name `xm` of the contact. `wxewm` and
 * `qqewm` are pictures of the QR codes for WeChat and QQ.
 *
 * `mrdh` and `mrqq` are the phone and the QQ number for users who have no contact of their own.
 */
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

/**
 * Groups the digits of a phone number: "138 0013 8000". A number with a hyphen, such as "010-88886666", isn't grouped.
 */
export const formatPhone = ({ sj }: Pick<ServiceContact, 'sj'>): string =>
  sj
    .replace(/\s/g, '')
    .replace(/^(\d{3})(\d{1,4})(\d*)$/, '$1 $2 $3')
    .trim();

export const getServiceContact = call('user_zh/kefu', {
  canRetry: true,
  quiet: true,
  reply: answerWith(ServiceContact).parse,
});

import { amountOf } from '#/base/money';
import { always, amount, int, type Of, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf, resp } from '../replies';

/** Balances as the server writes them: in all `zqian`, frozen `dqian`, available `kqian`, and points `jf`. */
export const QianData = record({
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
export type QianData = Of<typeof QianData>;

/** The amount of which the user is reminded. */
export const chargeVerifyCount = ({ jdqian }: Pick<QianData, 'jdqian'>): number => amountOf(jdqian);

/** With a code below 1 nobody is signed in. */
export const RespIsLogin = record({
  code: int,
  msg: text,
  qian: (value, source) => always(QianData)(int(source.code) > 0 && value),
});
export type RespIsLogin = Of<typeof RespIsLogin>;

export const isLogin = call('user_zh/islogin', {
  quiet: true,
  mayRefuse: true,
  fields: () => ({ _: Date.now() }),
  reply: RespIsLogin.of,
});

/** How many domains are the user's, wait for payment, are in auction, on sale, about to expire, and ordered. */
export const UserInfoYmsl = record({ wdym: int, dfk: int, jjz: int, csz: int, jjdq: int, ydz: int });
export type UserInfoYmsl = Of<typeof UserInfoYmsl>;

/** The signed-in account at a glance. */
export const AppIndexModel = record({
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
  ymsl: UserInfoYmsl,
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
export type AppIndexModel = Of<typeof AppIndexModel>;

export const isSjRz = ({ sj }: Pick<AppIndexModel, 'sj'>): boolean => sj !== '';

export const appIndex = call('user_main/app_index', { quiet: true, reply: dataOf(AppIndexModel) });

/** What is set and certified for the account: 1 is yes. */
export const RespUInfo = record({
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
export type RespUInfo = Of<typeof RespUInfo>;

export const uInfo = call('user_main/u_info', { reply: dataOf(RespUInfo) });

/** The account's manager at the registrar. */
export const AccountModelKFData = record({ qq: text, sj: text, xm: text });
export const AccountModelKF = record({ data: AccountModelKFData });

export const AccountModelData = record({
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
  kf: AccountModelKF,
  isjpdp: text,
});
export type AccountModelData = Of<typeof AccountModelData>;

export const isZzmj = ({ isjpdp }: Pick<AccountModelData, 'isjpdp'>): boolean => isjpdp === '1';

export const accountInfo = call('user_main/index_data', { quiet: true, reply: resp(AccountModelData).of });

/** Frozen, spent, recharged, available, and in all. */
export const RespAccountYuE = record({
  code: int,
  msg: text,
  dqian: text,
  xfqian: text,
  czqian: text,
  kqian: text,
  zqian: text,
});
export type RespAccountYuE = Of<typeof RespAccountYuE>;

export const accountYuE = call('user_zh/get_yue', { reply: RespAccountYuE.of });

/** Whom the user can ask: name, phone and QQ number, pictures of the QR codes, and what holds for everybody. */
export const KefuData = record({
  sj: text,
  qq: text,
  xm: text,
  wxewm: text,
  qqewm: text,
  mrqq: text,
  mrdh: text,
});
export type KefuData = Of<typeof KefuData>;

/** Its digits in groups, unless it has some of its own, as "010-88886666". */
export const formatPhone = ({ sj }: Pick<KefuData, 'sj'>): string =>
  sj
    .replace(/\s/g, '')
    .replace(/^(\d{3})(\d{1,4})(\d*)$/, '$1 $2 $3')
    .trim();

export const getKefuInfo = call('user_zh/kefu', { quiet: true, reply: resp(KefuData).of });

import { tServer } from '#/base/i18n';
import {
  type Choice,
  choices,
  type Infer,
  type JsonObject,
  mergedChoices,
  record,
  text,
  texts,
  withDefault,
} from '#/base/record';
import type { PickedFile } from '#/platform/host';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { answerWith, dataOrEmpty, pageOf } from '../replies';

// The bank accounts to which the registrar pays the proceeds of the user's sales.

/**
 * A bank account with the number `yhzhhm` and the currency `yhbz`. `xm` is the holder. The user submitted the account
 * at `tjsj`, and the registrar reviewed it at `clsj`.
 */
export const BankAccount = record({
  id: text,
  xm: text,
  /** The type of the holder: a person or a company. */
  yhlx: text,
  yhlxtxt: text,
  yhbz: text,
  yhzhhm: text,
  yhbztxt: text,
  tjsj: text,
  clsj: text,
  zt: text,
  zttxt: text,
  /** The comment of the reviewer. */
  sm: text,
});
export type BankAccount = Infer<typeof BankAccount>;

export const currencyText = ({ yhbz, yhbztxt }: Pick<BankAccount, 'yhbz' | 'yhbztxt'>): string =>
  yhbztxt || yhbz;

/** Returns the name to display, such as "李(6222…)(人民币)". Unknown parts are left out. */
export const displayName = (account: BankAccount): string =>
  (account.xm || '--') +
  [account.yhzhhm, tServer(currencyText(account))].map((part) => (part ? `(${part})` : '')).join('');

export interface BankAccountQuery {
  readonly id: string;
  /** The bank account number. */
  readonly yhhm: string;
  readonly yhbz: string;
  readonly yhlx: string;
  readonly zt: string;
}

export const getBankAccounts = call('user_jszh/get_yhkxx_list', {
  method: 'GET',
  fields: (paging: Pagination, query: BankAccountQuery) => ({ ...paging, ...query }),
  reply: pageOf(BankAccount),
});

// --- Choices in the form for a bank account ---

/** Reads choices from a map or from several maps. If a code appears twice, the last name counts. */
const options = (value: unknown): readonly Choice[] => [
  ...new Map(mergedChoices(choices)(value).map((choice) => [choice.value, choice])).values(),
];

const isNumericCode = (code: string): boolean => /^-?\d+$/.test(code.trim());

/**
 * Reads choices with numeric codes. In some maps from the server, the names are the keys and the codes are the values.
 * These maps are swapped.
 */
const numbered = (value: unknown): readonly Choice[] => {
  const found = options(value);
  const turned = found.filter((each) => !isNumericCode(each.value) && isNumericCode(each.label));
  if (turned.length <= found.length / 2) return found;
  return options(found.map((each) => ({ value: each.label, label: each.value })));
};

/** Reads a list of texts, or one text with "," as separator. */
const codes = (value: unknown): readonly string[] =>
  (typeof value === 'string' ? value.split(',') : texts(value)).filter(Boolean);

export const BankAccountForm = record({
  /** The currencies (`js_yhkbz`) and countries (`js_yhgj`). */
  js_yhkbz: options,
  js_yhgj: options,
  /** The countries whose banks have a BIC. */
  js_yhomgj: codes,
  /** The types of holders (`js_ztlx`) and the states of bank accounts (`js_yhkzt`). */
  js_ztlx: numbered,
  js_yhkzt: numbered,
});
export type BankAccountForm = Infer<typeof BankAccountForm>;

export const isBicCountry = ({ js_yhomgj }: Pick<BankAccountForm, 'js_yhomgj'>, country: string): boolean =>
  js_yhomgj.includes(country);

export const getBankAccountForm = call('user_jszh/v_jsyhkdd', {
  method: 'GET',
  reply: dataOrEmpty(BankAccountForm),
});

// --- Details of a bank account ---

export const BankAccountDetail = record({
  id: text,
  lx: text,
  yhbz: text,
  /** The type of the holder. "1": a person. "2": a company. */
  yhlx: withDefault(text, '1'),
  /**
   * The holder. A person has a family name, a given name, an identity document and a phone number. A company has a name
   * and a registration number.
   */
  yhzhxing: text,
  yhzhming: text,
  sfzhm: text,
  sjh: text,
  gsmc: text,
  gshm: text,
  /** The bank account number, and the bank: name, country, SWIFT code, ABA number, BIC and address. */
  yhzhhm: text,
  yhmc: text,
  yhgj: text,
  swift_code: text,
  aba: text,
  bic: text,
  yhdz: text,
  /** The holder's country, address and postcode. */
  skrgj: text,
  skrdz: text,
  youbian: text,
  /** The paths of the uploaded pictures: see `personCerts`, `agreements` and `companyCerts`. */
  tu1: text,
  tu2: text,
  tu3: text,
});
export type BankAccountDetail = Infer<typeof BankAccountDetail>;

const files = (paths: string): readonly string[] => paths.split('#').filter(Boolean);

export const personCerts = ({ tu1 }: Pick<BankAccountDetail, 'tu1'>): readonly string[] => files(tu1);
export const agreements = ({ tu2 }: Pick<BankAccountDetail, 'tu2'>): readonly string[] => files(tu2);
export const companyCerts = ({ tu3 }: Pick<BankAccountDetail, 'tu3'>): readonly string[] => files(tu3);

/** Returns the parts of the bank's address. */
export function addressParts({ yhdz }: Pick<BankAccountDetail, 'yhdz'>) {
  const [country = '', province = '', city = '', ...detail] = yhdz.split('|');
  return { country, province, city, detail: detail.join('|') };
}

export const getBankAccountDetail = call('user_jszh/get_js_yhksz', {
  loading: '',
  fields: (id: string) => ({ id }),
  reply: answerWith(BankAccountDetail).parse,
});

type Proof = 'skrzj' | 'sydjzh' | 'zxxy';

/**
 * Takes the fields of the form, and the paths of the uploaded pictures:
 *
 * - `skrzj`: the documents of a person
 * - `sydjzh`: the documents of a company
 * - `zxxy`: the agreements
 */
export const saveBankAccount = call('user_jszh/js_bank_add', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  loading: '',
  returnRefusal: true,
  fields: (form: JsonObject, { skrzj, sydjzh, zxxy }: Readonly<Record<Proof, readonly string[]>>) => ({
    ...form,
    ...indexedFields('skrzj', skrzj),
    ...indexedFields('sydjzh', sydjzh),
    ...indexedFields('zxxy', zxxy),
  }),
});

export const deleteBankAccount = call('user_jszh/del_js_yhksz', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  loading: '',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

/** Uploads a file, and returns its path as `data`. */
export const uploadBankFile = call('user_jszh/jiesuan_up', {
  loading: '',
  canRetry: true,
  fields: (file: PickedFile) => ({ jsup: file }),
  reply: answerWith(text).parse,
});

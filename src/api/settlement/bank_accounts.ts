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
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { answerWith, dataOf, pageOf } from '../replies';

// The bank accounts that take what the user's sales have brought.

/** The account `yhzhhm` of `xm` in the currency `yhbz`, handed in at `tjsj` and looked at by `clsj`. */
export const BankAccount = record({
  id: text,
  xm: text,
  /** Whether it belongs to a person or a company. */
  yhlx: text,
  yhlxtxt: text,
  yhbz: text,
  yhzhhm: text,
  yhbztxt: text,
  tjsj: text,
  clsj: text,
  zt: text,
  zttxt: text,
  /** What whoever looked at it had to say. */
  sm: text,
});
export type BankAccount = Infer<typeof BankAccount>;

export const currencyText = ({ yhbz, yhbztxt }: Pick<BankAccount, 'yhbz' | 'yhbztxt'>): string =>
  yhbztxt || yhbz;

/** "李(6222…)(人民币)", as far as it is known. */
export const displayName = (account: BankAccount): string =>
  (account.xm || '--') +
  [account.yhzhhm, tServer(currencyText(account))].map((part) => (part ? `(${part})` : '')).join('');

export interface BankAccountQuery {
  readonly id: string;
  /** The number of the account. */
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

// --- What the form for an account offers ---

/** A map or several, of which a later one holds. */
const options = (value: unknown): readonly Choice[] => [
  ...new Map(mergedChoices(choices)(value).map((choice) => [choice.value, choice])).values(),
];

const isNumericCode = (code: string): boolean => /^-?\d+$/.test(code.trim());

/** Some of them come the other way round, from name to code: their codes are numbers. */
const numbered = (value: unknown): readonly Choice[] => {
  const found = options(value);
  const turned = found.filter((each) => !isNumericCode(each.value) && isNumericCode(each.label));
  if (turned.length <= found.length / 2) return found;
  return options(found.map((each) => ({ value: each.label, label: each.value })));
};

/** Texts in a list, or in one text with "," between them. */
const codes = (value: unknown): readonly string[] =>
  (typeof value === 'string' ? value.split(',') : texts(value)).filter(Boolean);

export const BankAccountForm = record({
  /** Currencies and countries. */
  js_yhkbz: options,
  js_yhgj: options,
  /** The countries of which a bank has a BIC. */
  js_yhomgj: codes,
  /** Kinds of holders, and states of accounts. */
  js_ztlx: numbered,
  js_yhkzt: numbered,
});
export type BankAccountForm = Infer<typeof BankAccountForm>;

export const isBicCountry = ({ js_yhomgj }: Pick<BankAccountForm, 'js_yhomgj'>, country: string): boolean =>
  js_yhomgj.includes(country);

export const getBankAccountForm = call('user_jszh/v_jsyhkdd', {
  method: 'GET',
  reply: dataOf(BankAccountForm),
});

// --- One account in full ---

export const BankAccountDetail = record({
  id: text,
  lx: text,
  yhbz: text,
  yhlx: withDefault(text, '1'),
  /** The holder: family name and given name, identity document and phone; or a company. */
  yhzhxing: text,
  yhzhming: text,
  sfzhm: text,
  sjh: text,
  gsmc: text,
  gshm: text,
  /** The number of the account, and its bank: name, country, codes and address. */
  yhzhhm: text,
  yhmc: text,
  yhgj: text,
  swift_code: text,
  aba: text,
  bic: text,
  yhdz: text,
  /** Where the holder lives. */
  skrgj: text,
  skrdz: text,
  youbian: text,
  /** Where their pictures are: see `personCerts`, `agreements` and `companyCerts`. */
  tu1: text,
  tu2: text,
  tu3: text,
});
export type BankAccountDetail = Infer<typeof BankAccountDetail>;

const files = (paths: string): readonly string[] => paths.split('#').filter(Boolean);

export const personCerts = ({ tu1 }: Pick<BankAccountDetail, 'tu1'>): readonly string[] => files(tu1);
export const agreements = ({ tu2 }: Pick<BankAccountDetail, 'tu2'>): readonly string[] => files(tu2);
export const companyCerts = ({ tu3 }: Pick<BankAccountDetail, 'tu3'>): readonly string[] => files(tu3);

/** The parts of the bank's address. */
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

/** Takes the fields of its form; and where the pictures of the person's and the company's documents are, and the agreement. */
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

/** Answers with the place of the file as "data". */
export const uploadBankFile = call('user_jszh/jiesuan_up', {
  loading: '',
  canRetry: true,
  fields: (file: PickedFile) => ({ jsup: file }),
  reply: answerWith(text).parse,
});

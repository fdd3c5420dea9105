import { type BankAccountDetail, type BankAccountForm, isBicCountry } from '#/api/settlement/bank_accounts';
import { t } from '#/base/i18n';
import type { InputKind } from '#/base/input_kinds';

/** The holder of a bank account, and the account itself. The fields have the server's names. */
export interface Payee extends Omit<BankAccountDetail, 'yhdz' | 'tu1' | 'tu2' | 'tu3'> {
  /** The bank's address within its city. */
  readonly dizhi: string;
}

export const isCompany = ({ yhlx }: Pick<Payee, 'yhlx'>): boolean => yhlx === '2';
/** The title of the holder. For a company, this is the person who signs. */
export const receiverTitle = (payee: Payee): string => (isCompany(payee) ? t('签署人') : t('收款人'));
const isMainlander = (payee: Payee): boolean => !isCompany(payee) && payee.yhgj === 'CN';

interface Field {
  /** The label of the row. Undefined for fields that have a special row, for example a choice. */
  readonly name?: (payee: Payee) => string;
  /** The placeholder. Also the error message if the field is empty. */
  readonly hint: (payee: Payee) => string;
  /** Returns whether the field is required. Without this function, the field is required for all users. */
  readonly needed?: (payee: Payee, config: BankAccountForm) => boolean;
  /**
   * Whether the form shows the row even if the field isn't required. By default, the row is only shown for required
   * fields.
   */
  readonly stays?: boolean;
  /** The type of the input, as `Field` expects it. By default text. */
  readonly kind?: InputKind;
  readonly lines?: number;
}

const FIELDS = {
  yhbz: { hint: () => t('请选择收款币种') },
  yhzhxing: { hint: (payee) => t('请输入{title}姓', { title: receiverTitle(payee) }) },
  yhzhming: { hint: (payee) => t('请输入{title}名', { title: receiverTitle(payee) }) },
  sfzhm: { kind: 'code', name: () => t('证件号码'), hint: () => t('请输入证件号码'), needed: isMainlander },
  sjh: { name: () => t('手机号码'), hint: () => t('请输入手机号码'), needed: isMainlander, kind: 'phone' },
  gsmc: { name: () => t('企业名称'), hint: () => t('请输入企业名称'), needed: isCompany },
  gshm: {
    kind: 'code',
    name: () => t('商业登记号码'),
    hint: () => t('请输入商业登记号码'),
    needed: isCompany,
  },
  yhzhhm: { kind: 'code', name: () => t('收款账号'), hint: () => t('请输入收款银行账号') },
  yhmc: { name: () => t('收款银行'), hint: () => t('请输入收款银行名称') },
  yhgj: { hint: () => t('请选择收款银行国家') },
  swift_code: {
    kind: 'code',
    name: () => t('Swift代码'),
    hint: () => t('请输入Swift代码'),
    needed: ({ yhgj }) => yhgj !== '' && yhgj !== 'CN',
    stays: true,
  },
  aba: { kind: 'code', name: () => 'aba', hint: () => t('请输入aba'), needed: ({ yhgj }) => yhgj === 'US' },
  bic: {
    kind: 'code',
    name: () => 'bic',
    hint: () => t('请输入bic'),
    needed: ({ yhgj }, config) => yhgj !== '' && isBicCountry(config, yhgj),
  },
  dizhi: { name: () => t('详细地址'), hint: () => t('请输入开户行详细地址'), lines: 3 },
  skrgj: { hint: () => t('请选择收款人国家') },
  skrdz: {
    name: (payee) => t('{title}地址', { title: receiverTitle(payee) }),
    hint: (payee) =>
      isCompany(payee) ? t('请输入收款企业详细地址（选填）') : t('请输入收款人详细地址（选填）'),
    needed: () => false,
    stays: true,
    lines: 3,
  },
  youbian: { kind: 'code', name: () => t('邮政编码'), hint: () => t('请输入邮政编码') },
} satisfies Readonly<Partial<Record<keyof Payee, Field>>>;
export type PayeeField = keyof typeof FIELDS;

/** All fields of the form. The rows, the validation and the request are based on them. */
export const PAYEE_FIELDS: Readonly<Record<PayeeField, Field>> = FIELDS;

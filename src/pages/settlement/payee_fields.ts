import { type BankAccountDetail, type BankAccountForm, isBicCountry } from '#/api/settlement/bank_accounts';
import { t } from '#/base/i18n';

/** What a person or a company says of itself and its bank account, by the server's names. */
export interface Payee extends Omit<BankAccountDetail, 'yhdz' | 'tu1' | 'tu2' | 'tu3'> {
  /** Where the bank is, within its city. */
  readonly dizhi: string;
}

export const isCompany = ({ yhlx }: Pick<Payee, 'yhlx'>): boolean => yhlx === '2';
/** For a company somebody signs. */
export const receiverTitle = (payee: Payee): string => (isCompany(payee) ? t('签署人') : t('收款人'));
const isMainlander = (payee: Payee): boolean => !isCompany(payee) && payee.yhgj === 'CN';

interface Field {
  /** Of its row; those without one have a row of their own kind. */
  readonly name?: (payee: Payee) => string;
  /** Stands there while it is empty, and is said when it is missing. */
  readonly hint: (payee: Payee) => string;
  /** For one that isn't always asked for. */
  readonly needed?: (payee: Payee, config: BankAccountForm) => boolean;
  /** It can be filled in even when it isn't needed. */
  readonly stays?: boolean;
  readonly kind?: 'phone';
  readonly lines?: number;
}

const FIELDS = {
  yhbz: { hint: () => t('请选择收款币种') },
  yhzhxing: { hint: (payee) => t('请输入{title}姓', { title: receiverTitle(payee) }) },
  yhzhming: { hint: (payee) => t('请输入{title}名', { title: receiverTitle(payee) }) },
  sfzhm: { name: () => t('证件号码'), hint: () => t('请输入证件号码'), needed: isMainlander },
  sjh: { name: () => t('手机号码'), hint: () => t('请输入手机号码'), needed: isMainlander, kind: 'phone' },
  gsmc: { name: () => t('企业名称'), hint: () => t('请输入企业名称'), needed: isCompany },
  gshm: { name: () => t('商业登记号码'), hint: () => t('请输入商业登记号码'), needed: isCompany },
  yhzhhm: { name: () => t('收款账号'), hint: () => t('请输入收款银行账号') },
  yhmc: { name: () => t('收款银行'), hint: () => t('请输入收款银行名称') },
  yhgj: { hint: () => t('请选择收款银行国家') },
  swift_code: {
    name: () => t('Swift代码'),
    hint: () => t('请输入Swift代码'),
    needed: ({ yhgj }) => yhgj !== '' && yhgj !== 'CN',
    stays: true,
  },
  aba: { name: () => 'aba', hint: () => t('请输入aba'), needed: ({ yhgj }) => yhgj === 'US' },
  bic: {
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
  youbian: { name: () => t('邮政编码'), hint: () => t('请输入邮政编码') },
} satisfies Readonly<Partial<Record<keyof Payee, Field>>>;
export type PayeeField = keyof typeof FIELDS;

/** The texts of the form: its rows, what is missing, and what is sent follow from here. */
export const PAYEE_FIELDS: Readonly<Record<PayeeField, Field>> = FIELDS;

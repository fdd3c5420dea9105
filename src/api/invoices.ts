import { choicesByLabel, type Infer, int, list, mergedChoices, orEmpty, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import type { PickedFile } from '#/platform/host';
import type { Pagination } from '#/state/page_loader';
import { call, fileField } from './call';
import { answerWith, dataOf, dataOrEmpty, pageOf } from './replies';

/** The data of the previous application. The app fills it into the form for the next application. */
export const LastInvoiceApplication = record({
  dh: text,
  dizhi: text,
  /** The company's phone `gsdh`, address `gsdizhi`, tax number `gssbh`, bank `yinhang` and bank account `yinhangzh`. */
  gsdh: text,
  gsdizhi: text,
  gssbh: text,
  gsxx: text,
  sjr: text,
  yinhang: text,
  yinhangzh: text,
  youbian: text,
});

/** The invoices that the account can get: up to `zong` yuan, made out to the account's owner `tt`. */
export const InvoiceOffer = record({
  by: text,
  kdf: text,
  /** 1 if the owner can get special VAT invoices. */
  lx: int,
  lx_txt: text,
  /** The id of the certification that proves the owner's real name. */
  rzid: text,
  sy: text,
  tt: text,
  zong: text,
  emaildz: text,
  last: orEmpty(LastInvoiceApplication),
  /** The previous application for a special invoice. */
  last2: orEmpty(LastInvoiceApplication),
});
export type InvoiceOffer = Infer<typeof InvoiceOffer>;

export const getInvoiceOffer = call('user_main/v_fapiao', { reply: dataOrEmpty(InvoiceOffer) });

/** A company `gsmc` that has allowed the account to get invoices in the company's name. */
export const EntrustingCompany = record({
  id: text,
  gsmc: text,
  gssbh: text,
  gsdh: text,
  gsdizhi: text,
  yinhang: text,
  yinhangzh: text,
  last: orEmpty(LastInvoiceApplication),
});
export type EntrustingCompany = Infer<typeof EntrustingCompany>;

export const EntrustedInvoiceOffer = record({
  by: text,
  kdf: text,
  zong: text,
  sy: text,
  emaildz: text,
  tt: list(EntrustingCompany),
});

export const getEntrustedInvoiceOffer = call('user_main/v_fapiaowt', {
  reply: dataOrEmpty(EntrustedInvoiceOffer),
});

/** The company data that only a special invoice contains. */
const InvoiceCompany = record({ gsdizhi: text, gsdh: text, yinhang: text, yinhangzh: text });

/**
 * An application for an invoice of `qian` yuan. `dh` is the phone number, and `emaildz` the email address to which the
 * invoice is sent.
 */
export interface InvoiceApplication {
  readonly qian: string;
  readonly dh: string;
  readonly emaildz: string;
  /** The company data for a special invoice. Undefined for all other invoices. */
  readonly company?: Infer<typeof InvoiceCompany>;
}

const application = ({ qian, dh, emaildz }: InvoiceApplication) => ({
  fpnr: '2',
  qian,
  dh,
  emaildz,
  youbian: emaildz,
});

type Owner = Pick<InvoiceOffer, 'lx' | 'rzid'>;

export const applyForInvoice = call('user_main/p_fapiao', {
  onlyCode1: true,
  idempotencyKey: [],
  loading: '',
  fields: (invoice: InvoiceApplication, { lx, rzid }: Owner, gssbh: string) => ({
    ...application(invoice),
    fplx: invoice.company ? '1' : '0',
    yhlx: String(lx),
    gsid: rzid,
    gssbh,
    ...(invoice.company && InvoiceCompany.parse(invoice.company)),
  }),
});

export const applyForEntrustedInvoice = call('user_main/p_fapiao', {
  onlyCode1: true,
  idempotencyKey: [],
  loading: '',
  fields: (invoice: InvoiceApplication, { id, gssbh }: Pick<EntrustingCompany, 'id' | 'gssbh'>) => ({
    ...application(invoice),
    yhlx: '1',
    sqtt: id,
    gssbh,
    fplx: invoice.company ? '1' : '0',
    ...(invoice.company && InvoiceCompany.parse(invoice.company)),
  }),
});

/**
 * Applies for an invoice of the brand Sorvi, which has no special invoices.
 * The phone number `dh` begins with the country code, such as "+852.". The server expects numbers of mainland China
 * without the country code "+86.".
 */
export const applyForSorviInvoice = call('user_main/p_fapiao', {
  onlyCode1: true,
  idempotencyKey: [],
  fields: (
    { qian, dh, emaildz }: Omit<InvoiceApplication, 'company'>,
    { lx, rzid }: Owner,
    gssbh: string,
  ) => ({
    yhlx: String(lx),
    fplx: '0',
    qian,
    gssbh,
    fpnr: '2',
    emaildz,
    youbian: emaildz,
    dh: dh.replace(/^\+86\./, ''),
    gsid: rzid,
  }),
});

// --- Applications and their results ---

/** The options of the invoice filter: kinds `fplx` and states `zt`. */
export const getInvoiceChoices = call('user_main/v_fp_list', {
  reply: dataOf(record({ fplx: mergedChoices(choicesByLabel), zt: mergedChoices(choicesByLabel) })),
});

export interface InvoiceQuery {
  readonly words: string;
  readonly fplx: string;
  readonly zt: string;
  /** The first and the last day. If one of them is missing, the list isn't filtered by date. */
  readonly from: string;
  readonly to: string;
}

/**
 * The invoice with the number `piaohao` for `qian` yuan, made out to `taitou`. The registrar processed the application
 * at `oksj`. An invoice on paper is sent to the recipient `sjr` at the address `dizhi`.
 */
export const Invoice = record({
  /** The remark. It may contain a link to a picture of the invoice. */
  beizhu: text,
  dh: text,
  dizhi: text,
  /** The purpose of the invoice, as a code. */
  fpnr: text,
  /** The tax number. */
  gssbh: text,
  id: text,
  kdqian: text,
  oksj: text,
  piaohao: text,
  qian: text,
  sj: text,
  sjr: text,
  taitou: text,
  /** The kind of invoice. 1: a special invoice. */
  fplx: int,
  fplxtxt: text,
  yinhang: text,
  yinhangzh: text,
  gsdizhi: text,
  gsdh: text,
  uid: text,
  /** The postcode for an invoice on paper. For an invoice by email, the email address. */
  youbian: text,
  /** The state. 0: can still be cancelled. 1: issued. 2: refused. 9: in progress. */
  zt: int,
  zt_txt: text,
  /** The email address that got the invoice. */
  yxdz: text,
});
export type Invoice = Infer<typeof Invoice>;

/** Returns whether the invoice is sent by email or on paper. */
export function deliveryText(invoice: Invoice): '电子发票' | '纸质发票' {
  return isOnPaper(invoice) ? '纸质发票' : '电子发票';
}

function isOnPaper({ fplx, zt, sjr, yxdz, beizhu, dizhi }: Invoice): boolean {
  if (fplx === 1) return sjr !== '';
  if (zt !== 1) return dizhi !== '';
  const hosts = settings.INVOICE_PICTURE_HOSTS.split(',').map((host) => host.trim());
  return yxdz === '' && !hosts.some((host) => host !== '' && beizhu.includes(host));
}

export const getInvoices = call('user_main/fapiao_list', {
  fields: (paging: Pagination, { words, fplx, zt, from, to }: InvoiceQuery) => ({
    ...paging,
    sou: words.trim(),
    fplx,
    zt,
    sj: from && to && `${from}_${to}`,
  }),
  reply: pageOf(Invoice),
});

export const cancelInvoice = call('user_main/fp_quxiao', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

// --- Invoices for another company ---

/**
 * A company for which the user wants to get invoices. The user submitted the request at `sj`, with the authorisation
 * letter `zmtu1`.
 */
export const InvoiceEntrustment = record({
  gsdh: text,
  gsdizhi: text,
  /** The company's registration number. */
  gshm: text,
  gsmc: text,
  id: text,
  shuidtxt: text,
  sj: text,
  uid: text,
  yinhang: text,
  yinhangzh: text,
  zmtu1: text,
  zt: text,
  zttxt: text,
  /** The reason for a refusal. */
  shsm: text,
});
export type InvoiceEntrustment = Infer<typeof InvoiceEntrustment>;

export const getInvoiceEntrustments = call('user_main/g_fapiaowt_list', {
  fields: (paging: Pagination, { zt }: { readonly zt: string }) => ({ ...paging, zt }),
  reply: pageOf(InvoiceEntrustment),
});

/**
 * The company has the name `gsmc` and the registration number `gshm`. `zmtu1` and `zmtu2` are the paths of the uploaded
 * authorisation letter and business licence.
 */
const NewInvoiceEntrustment = record({
  gsmc: text,
  gshm: text,
  yinhang: text,
  yinhangzh: text,
  gsdizhi: text,
  gsdh: text,
  zmtu1: text,
  zmtu2: text,
});
export type NewInvoiceEntrustment = Infer<typeof NewInvoiceEntrustment>;

export const addInvoiceEntrustment = call('user_main/p_fapiaowt', {
  idempotencyKey: ['gsmc'],
  fields: (form: NewInvoiceEntrustment) => NewInvoiceEntrustment.parse(form),
});

/** Creates a call that uploads a picture. The call returns the path of the picture as `data`. */
const uploadAs = (field: 'zmtu1' | 'zmtu2') =>
  call('user_main/fapiaowt_up', {
    loading: '',
    canRetry: true,
    fields: (file: PickedFile) => ({ ...fileField(field, file), zd: field }),
    reply: answerWith(text).parse,
  });
export const uploadEntrustmentLetter = uploadAs('zmtu1');
export const uploadCompanyLicense = uploadAs('zmtu2');

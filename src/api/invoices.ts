import { choicesByLabel, type Infer, int, list, mergedChoices, orEmpty, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import type { PickedFile } from '#/platform/host';
import type { Pagination } from '#/state/paged_list';
import { call, fileField } from './call';
import { answerWith, dataOf, pageOf } from './replies';

/** What an earlier application said, to begin the next one with. */
export const LastInvoiceApplication = record({
  dh: text,
  dizhi: text,
  /** The company's phone, address, number as a taxpayer, bank `yinhang` and account there `yinhangzh`. */
  gsdh: text,
  gsdizhi: text,
  gssbh: text,
  gsxx: text,
  sjr: text,
  yinhang: text,
  yinhangzh: text,
  youbian: text,
});

/** An invoice over up to `zong` goes to the account's owner `tt`. */
export const InvoiceOffer = record({
  by: text,
  kdf: text,
  /** 1 may have a special invoice. */
  lx: int,
  lx_txt: text,
  /** The owner's certification. */
  rzid: text,
  sy: text,
  tt: text,
  zong: text,
  emaildz: text,
  last: orEmpty(LastInvoiceApplication),
  /** The last special one. */
  last2: orEmpty(LastInvoiceApplication),
});
export type InvoiceOffer = Infer<typeof InvoiceOffer>;

export const getInvoiceOffer = call('user_main/v_fapiao', { reply: dataOf(InvoiceOffer) });

/** A company `gsmc` that lets the account have its invoices. */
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
  reply: dataOf(EntrustedInvoiceOffer),
});

/** What a special invoice says of the company beside its number. */
const InvoiceCompany = record({ gsdizhi: text, gsdh: text, yinhang: text, yinhangzh: text });

/** An application over `qian`, with the phone `dh` and where the invoice is sent. */
export interface InvoiceApplication {
  readonly qian: string;
  readonly dh: string;
  readonly emaildz: string;
  /** For a special invoice. */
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

/** Sorvi has no special ones. Its phone numbers come with their area, "+852.…", which the mainland's lose. */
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

// --- What became of them ---

/** The kinds and states to choose from. */
export const getInvoiceChoices = call('user_main/v_fp_list', {
  reply: dataOf(record({ fplx: mergedChoices(choicesByLabel), zt: mergedChoices(choicesByLabel) })),
});

export interface InvoiceQuery {
  readonly words: string;
  readonly fplx: string;
  readonly zt: string;
  /** The first and the last day; with one of them alone, all days. */
  readonly from: string;
  readonly to: string;
}

/** An invoice that was applied for, over `qian`, to `taitou`. */
export const Invoice = record({
  /** May hold a link to the picture of the invoice. */
  beizhu: text,
  dh: text,
  dizhi: text,
  /** The code of what it is for. */
  fpnr: text,
  /** The number of the taxpayer. */
  gssbh: text,
  id: text,
  kdqian: text,
  oksj: text,
  piaohao: text,
  qian: text,
  sj: text,
  sjr: text,
  taitou: text,
  /** 1 is a special one. */
  fplx: int,
  fplxtxt: text,
  yinhang: text,
  yinhangzh: text,
  gsdizhi: text,
  gsdh: text,
  uid: text,
  /** The postal code, or the e-mail address. */
  youbian: text,
  /** 0 can still be taken back, 1 has its invoice, 2 is refused, 9 is being worked on. */
  zt: int,
  zt_txt: text,
  /** Where it was sent. */
  yxdz: text,
});
export type Invoice = Infer<typeof Invoice>;

/** Whether it comes by e-mail or on paper. */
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

// --- To have the invoices of a company ---

/** The company, as it was handed in at `sj` with the letter `zmtu1`. */
export const InvoiceEntrustment = record({
  gsdh: text,
  gsdizhi: text,
  /** Its number in the register. */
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
  /** Why it was refused. */
  shsm: text,
});
export type InvoiceEntrustment = Infer<typeof InvoiceEntrustment>;

export const getInvoiceEntrustments = call('user_main/g_fapiaowt_list', {
  fields: (paging: Pagination, { zt }: { readonly zt: string }) => ({ ...paging, zt }),
  reply: pageOf(InvoiceEntrustment),
});

/** `zmtu1` and `zmtu2` say where the letter and the licence of the company have been put. */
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

/** The answer's `data` is the place of the picture. */
const uploadAs = (field: 'zmtu1' | 'zmtu2') =>
  call('user_main/fapiaowt_up', {
    loading: '',
    canRetry: true,
    fields: (file: PickedFile) => ({ ...fileField(field, file), zd: field }),
    reply: answerWith(text).parse,
  });
export const uploadEntrustmentLetter = uploadAs('zmtu1');
export const uploadCompanyLicense = uploadAs('zmtu2');

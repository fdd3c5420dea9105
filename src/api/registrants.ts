import { digits, type Infer, int, list, record, type Schema, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from './call';
import { dataOf, dataOrEmpty, pageOf, parseBatchAnswer, rowsOf, ServerAnswer } from './replies';

// A registrant template contains the data of a domain holder.

/** A registrant template with the name `mbmc` and the type `lx`. `xm` is the contact person. */
export const RegistrantTemplate = record({
  email: text,
  id: text,
  lx: text,
  mbmc: text,
  /** "是" if this is the default template. */
  mr: text,
  sh: int,
  sj: text,
  xm: text,
  /** The state. 0: under review. 1: approved. 3: can't become the default template. */
  zt: int,
  zt_txt: text,
});
export type RegistrantTemplate = Infer<typeof RegistrantTemplate>;

type Standing = Pick<RegistrantTemplate, 'zt' | 'mr'>;
const isApprovedDefault = ({ zt, mr }: Standing): boolean => zt === 1 && mr === '是';
export const canDelete = (template: Standing): boolean => !isApprovedDefault(template);

export const getRegistrantTemplates = call('user_ym/mb_list', {
  fields: (paging: Pagination, { sou }: { readonly sou: string }) => ({ ...paging, sou }),
  reply: pageOf(RegistrantTemplate),
});

/**
 * A template with the address of the domain holder: country code `guojia`, province `sheng`, city `shi`, street
 * `dizhi`, postcode `youbian` and phone `dianhua`.
 */
export const RegistrantTemplateDetail = record({
  dianhua: text,
  dizhi: text,
  email: text,
  /** 1 if the email address is verified. */
  email_zt: int,
  guojia: text,
  id: text,
  lx: text,
  /** The contact person (`lxr`). The company is `qymc`. */
  lxr: text,
  mbmc: text,
  /** "是" for the default template. */
  mr: text,
  qymc: text,
  sheng: text,
  shi: text,
  sj: text,
  youbian: text,
  zt: int,
  zt_txt: text,
});
export type RegistrantTemplateDetail = Infer<typeof RegistrantTemplateDetail>;

export const getRegistrantTemplateDetail = call('user_ym/mb_xq', {
  fields: (id: string) => ({ id }),
  reply: dataOf(RegistrantTemplateDetail),
});

/** Returns the number of domains that use the template. */
export const getTemplateDomainCount = call('user_ym/mb_ymsl', {
  canRetry: true,
  fields: (id: string) => ({ id }),
  reply: (json) => text(json.count),
});

export const deleteRegistrantTemplate = call('user_ym/mb_del', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});
export const setDefaultRegistrantTemplate = call('user_ym/mb_setmr', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

// --- Copies of a template at other registrars ---

/** The copy at the registrar `zcs`. `info` is a text about the template. */
export const TemplateCopy = record({
  info: text,
  sj: text,
  zcs: text,
  /**
   * The state of the copy.
   *
   * - 1: in progress.
   * - 2 and 4 to 6: failed.
   * - 3: done.
   * - 1001 and higher: there is no copy yet, but the user may be able to add a copy.
   * - 1002: the copy costs a fee and is made by hand.
   * - 1004: after the copy is added, the user's domains at this registrar can't be transferred out for 60 days.
   */
  zt: int,
  zt_txt: text,
});
export type TemplateCopy = Infer<typeof TemplateCopy>;

export const getTemplateCopies = call('user_ym/mb_wblist', {
  fields: (paging: Pagination, { id }: { readonly id: string }) => ({ ...paging, id }),
  reply: pageOf(TemplateCopy),
});

export const addTemplateCopy = call('user_ym/mb_wbadd', {
  idempotencyKey: ['id', 'zcs'],
  fields: (id: string, zcs: string) => ({ id, zcs }),
});

/**
 * Updates the copy of a template at another registrar. If the copy is in progress, the server looks up its current
 * state. If the copy has failed, the server tries again to create it.
 */
export const refreshTemplateCopy = call('user_ym/mb_wbsx', {
  idempotencyKey: 'repeatable',
  fields: (id: string, isUnderWay: boolean, zcs: string) => ({ id, zcs, fs: isUnderWay ? '0' : '1' }),
});

// --- New templates ---

/**
 * A certified person or company. `sfz_isdq` is 1 if the person's identity document has expired. `qy_isdq` is 1 if the
 * company's licence has expired.
 */
export const CertifiedHolder = record({ id: text, name: text, sfz_isdq: int, qy_isdq: int });
export type CertifiedHolder = Infer<typeof CertifiedHolder>;

/**
 * The certified persons `gr` and companies `qy` that a template can contain, and the verified email addresses `rzyx`.
 */
export const NewTemplateChoices = record({
  email: text,
  gr: list(CertifiedHolder),
  qy: list(CertifiedHolder),
  rzyx: texts,
});
export type NewTemplateChoices = Infer<typeof NewTemplateChoices>;

export const getNewTemplateChoices = call('user_ym/v_data', {
  fields: () => ({ rz: '1' }),
  reply: dataOf(NewTemplateChoices),
});

/**
 * A country, province or city. `c` is the country code, `v` the name, `s` the areas inside it, `p` the country calling
 * code.
 */
export interface CountryArea {
  readonly p: string;
  readonly c: string;
  readonly s: readonly CountryArea[];
  readonly v: string;
  readonly n: string;
}
export const CountryArea: Schema<CountryArea> = record<CountryArea>({
  p: text,
  c: text,
  s: (value) => list(CountryArea)(value),
  v: text,
  n: text,
});

export const getCountries = call('user/controller/address.json', {
  method: 'GET',
  responseType: 'list',
  loading: '加载中...',
  reply: rowsOf(CountryArea),
});

/** Returns a script of the registrar's website that contains the places of China with their postcodes. */
export const getPlacesScript = call('user/layui/addllss.js', {
  method: 'GET',
  responseType: 'bytes',
  quiet: true,
  loading: '加载中...',
  fields: () => ({ t: 1 }),
  reply: ({ data }) => new TextDecoder().decode(data as Uint8Array),
});

export interface NewTemplate {
  readonly mbmc: string;
  /** The ids of the certified company and of the contact person. */
  readonly gsid: string;
  readonly lxrid: string;
  readonly email: string;
  readonly sheng: string;
  readonly shi: string;
  readonly youbian: string;
  /** The country calling code, and the phone number in two parts. */
  readonly phone: readonly [string, string, string];
  /** The characters of the picture captcha. */
  readonly re_yzm: string;
  readonly area?: string;
  /** The country. Undefined if the form has no field for the country. */
  readonly guojia?: string;
  readonly address: string;
}

/** Adds a "," at the end of an address without a ",". The server refuses addresses without a ",". */
function withComma(address: string): string {
  const written = address.replaceAll('，', ',');
  return written.includes(',') ? written : `${written},`;
}

export const addRegistrantTemplate = call('user_ym/mb_add', {
  idempotencyKey: ['mbmc'],
  fields: (template: NewTemplate) => ({
    mbmc: template.mbmc,
    gsid: template.gsid,
    lxrid: template.lxrid,
    email: template.email,
    sheng: template.sheng,
    shi: template.shi,
    youbian: template.youbian,
    dianhua1: template.phone[0],
    dianhua2: template.phone[1],
    dianhua3: template.phone[2],
    re_yzm: template.re_yzm,
    chkagreement: 1,
    xian: template.area || undefined,
    ...(template.guojia && { guojia: template.guojia, lxfs: 1 }),
    dizhi: withComma(template.address),
  }),
});

// --- Change the template of domains ---

export const changeRegistrants = call('user_ym/mb_gh', {
  idempotencyKey: ['ym'],
  fields: (domains: readonly string[], fzid: string, mbid: string) => ({
    fzid,
    mbid,
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});

export const RegistrantChangeAnswer = record({ ...ServerAnswer.fields, wbmbzt: int });

export const changeRegistrant = call('user_ym/mb_gh', {
  idempotencyKey: ['ym'],
  fields: (mbid: string, ym: string) => ({ ym, mbid }),
  reply: RegistrantChangeAnswer.parse,
});

// --- Verified email addresses of registrants ---

/** The account's own email address, and all verified ones (`rzyx`). */
export const RegistrantEmails = record({ email: text, rzyx: texts });

export const getRegistrantEmails = call('user_ym/cha_rzemail', {
  canRetry: true,
  loading: '',
  fields: () => ({ rz: '1' }),
  reply: dataOrEmpty(RegistrantEmails),
});

/** If `zt` is 1, the address is already verified. */
export const EmailProofAnswer = record({ code: int, msg: text, zt: digits });

export const sendEmailProof = call('user_ym/mb_emailyz', {
  loading: '',
  fields: (email: string) => ({ email }),
  reply: EmailProofAnswer.parse,
});

export const deleteRegistrantEmail = call('user_ym/del_rzemail', {
  idempotencyKey: 'repeatable',
  fields: (email: string) => ({ email }),
});

import { Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { type Infer, int, record, text } from '#/base/record';
import type { LoadOptions } from '#/state/loadable';
import { call, indexedFields } from '../call';
import { answerWith } from '../replies';

/**
 * The registrant template that the domain uses. `mbmc` is the name of the template, and `syou` the owner. Other fields
 * contain the owner's address.
 */
export const DetailTemplate = record({
  id: text,
  mbmc: text,
  lx: text,
  zt: text,
  zt_txt: text,
  mr: text,
  sj: text,
  qymc: text,
  lxr: text,
  email: text,
  guojia: text,
  sheng: text,
  shi: text,
  dizhi: text,
  youbian: text,
  dianhua: text,
  shouji: text,
  syou: text,
  email_zt: int,
});

/** The registrant data that everyone can see in WHOIS. `zcr` is the name. */
export const PublicRegistrant = record({ email: text, zcr: text });

/** The data of a domain in the user's account. Most fields mean the same as in `MyDomain`. */
export const DomainDetail = record({
  /** The state of the name servers `ymdns`, as a code. 0 is the normal state. `dnszt_txt` is the state in words. */
  dnszt: int,
  dqsj: text,
  gh: int,
  gx: int,
  id: text,
  /** 1: on sale at a fixed price. 2: in an auction. */
  maizt: int,
  tjsj: text,
  uid: text,
  whois: PublicRegistrant,
  /** The state that the page shows beside the name of the template, as a code. `whoiszt_txt` is the state in words. */
  whoiszt: int,
  mbxx: DetailTemplate,
  xfzt: text,
  ym: text,
  ymdns: text,
  /** The name of the domain's group. `ymfz` is the id of the group. */
  ymfztxt: text,
  ymfz: text,
  /** The id of the registrant template that the domain uses. */
  ymmb: text,
  zcs: text,
  zcs2: text,
  bz: text,
  zcsj: text,
  zdxf: int,
  zttxt: text,
  zt: int,
  dnszt_txt: text,
  /** The current setting of the name servers. */
  dns_hao: text,
  ifbh: int,
  /** 1 if the DNS resolution of the domain is suspended. */
  jx_ting: int,
  gxsj: text,
  dnssec: text,
  if_dnssec_show: int,
  dnssec_list: (value) => (Array.isArray(value) ? (value as unknown[]) : []).filter((item) => item !== null),
  dnssec_sl: int,
  dnssec_txt: text,
  zcsj3: text,
  dqsj3: text,
  zcsj2: text,
  dqsj2: text,
  whoiszt_txt: text,
  zrgn: int,
  qxdns: int,
  jxhao: int,
  ymidn: text,
});
export type DomainDetail = Infer<typeof DomainDetail>;

/** `ifglmb` is 1 if the management panel of the domain is on. */
export const DomainDetailAnswer = answerWith(DomainDetail, { ifglmb: int });

const getDomainDetail = call('user_ym/ym_info', {
  fields: (ym: string) => ({ ym }),
  reply: DomainDetailAnswer.parse,
});

/** Loads the data of a domain. Throws a `Failure` if the reply has no data. */
export async function loadDomainDetail(ym: string, options: LoadOptions) {
  const { data, ifglmb } = await getDomainDetail.with(options)(ym);
  if (!data) throw new Failure(t('未获取到域名信息'));
  return { ...data, ifglmb };
}

/**
 * Switches the management panel of a domain on or off. With `forAll`, also changes the default setting of the account's
 * other domains.
 */
export const setManagementPanel = call('user_ym/glmb_kaiguan', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (ym: string, { isOn, forAll }: { readonly isOn: boolean; readonly forAll: boolean }) => ({
    ym,
    fs: isOn ? '1' : '2',
    vbset: forAll ? '1' : '0',
  }),
});

export const protectDomain = call('user_ym/ymbaohu', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (ym: string, isOn: boolean) => ({ ym, fs: isOn ? '1' : '0', dan: '1' }),
});

/** Marks domains as "don't renew", so that they expire. With `isOff`, removes this mark. */
export const abandonRenewal = call('user_ym/gaizdxf', {
  idempotencyKey: 'repeatable',
  fields: (domains: readonly string[], { isOff }: { readonly isOff?: boolean } = {}) => ({
    zdxf: isOff ? '0' : '2',
    ...indexedFields('ym', domains),
  }),
});

export const retryRegistration = call('user_ym/reg_cs', {
  onlyCode1: true,
  idempotencyKey: ['ym'],
  fields: (ym: string) => ({ ym }),
});

import { removeHtmlTags, unescapeHtml } from '#/base/plain_text';
import { type Infer, int, list, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

/** Reads the value of a record. The server sends it HTML-escaped, and with "＼" instead of "\". */
const recordValue = (value: unknown): string => unescapeHtml(text(value)).replaceAll('＼', '\\');

/** Reads a description that can contain record values and HTML tags. Removes the tags. */
export const description = (value: unknown): string => recordValue(removeHtmlTags(text(value)));

/**
 * A DNS record of a domain: host `zjt`, type `lx`, value `jxz`, and network `xl`. Only visitors from this network, such
 * as China Telecom, get the record.
 */
export const DnsRecord = record({
  id: text,
  /** 0 if the record is paused. */
  zt: int,
  zjt: text,
  lx: text,
  jxz: recordValue,
  xl: text,
  /** The priority of an MX record. */
  mx: int,
});
export type DnsRecord = Infer<typeof DnsRecord>;

/** `extra.dns` contains the name servers of the domain. */
export const getDnsRecords = call('user_ym/get_jxjl', {
  fields: (paging: Pagination, { ym, sou }: { readonly ym: string; readonly sou: string }) => ({
    ...paging,
    ym,
    sou,
  }),
  reply: pageOf(DnsRecord, record({ dns: text })),
});

/** `jx` is the number of DNS records of the domain. */
export const DnsRecordInfo = record({ ym: text, jx: int });

/**
 * `xl` contains the networks that the user can choose for a record: see `DnsRecord`. If the record is for many domains,
 * leave `ym` empty and set `jxhao` to "7".
 */
export const getDnsRecordInfo = call('user_ym/dns_info', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string, { jxhao }: { readonly jxhao?: string } = {}) => ({ ym, jxhao: jxhao || undefined }),
  reply: answerWith(DnsRecordInfo, { xl: texts }).parse,
});

/** The data of a new or changed record. `ip` is the value. */
export interface NewRecord {
  readonly zjt: string;
  readonly lx: string;
  readonly ip: string;
  readonly xl: string;
  readonly mx?: string;
}

export const addDnsRecord = call('user_ym/jiexi_add', {
  idempotencyKey: ['zjt', 'ym', 'lx', 'ip', 'xl'],
  loading: '',
  fields: (ym: string, { zjt, lx, ip, xl, mx }: NewRecord) => ({ ym, zjt, lx, ip, xl, mx }),
});

/** Besides the new data, the server needs the record as it was before the change: `old`. */
export const editDnsRecord = call('user_ym/jiexi_edit', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (
    ym: string,
    old: Pick<DnsRecord, 'id' | 'zjt' | 'lx' | 'jxz' | 'xl'>,
    { zjt, lx, ip, xl, mx }: NewRecord,
  ) => ({ ym, jxid: old.id, zjt, lx, ip, xl, old: [old.zjt, old.lx, old.jxz, old.xl].join('|'), mx }),
});

export const deleteDnsRecords = call('user_ym/jiexi_del', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (ym: string, jxid: string) => ({ ym, jxid }),
});

/** Pauses records if `zt` is 0, and activates them again if it is 1. */
export const pauseDnsRecords = call('user_ym/jiexi_stop', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (ym: string, ids: readonly string[], zt: 0 | 1) => ({ ym, jxid: ids.join(','), zt }),
});

/** A change of a DNS record. `czlx` is the kind of change, `czsm` its description, and `ip` the value of the record. */
export const DnsRecordChange = record({
  id: text,
  wbid: text,
  zt: text,
  fs: text,
  zjt: text,
  lx: text,
  ip: text,
  sj: text,
  xl: text,
  czlx: text,
  czsm: description,
});

export const getDnsRecordChanges = call('user_ym/huo_jxjl', {
  quiet: true,
  fields: (ym: string) => ({ ym }),
  reply: (json) => list(DnsRecordChange)(json.data),
});

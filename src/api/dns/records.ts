import { removeHtmlTags, unescapeHtml } from '#/base/plain_text';
import { type Infer, int, list, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

/** The server writes the values of records for its web pages. */
const recordValue = (value: unknown): string => unescapeHtml(text(value)).replaceAll('＼', '\\');

/** A sentence about such a value, which may have tags. */
export const description = (value: unknown): string => recordValue(removeHtmlTags(text(value)));

/** A record of a domain: for the host `zjt`, of the type `lx`, with the value `jxz`, on the line `xl`. */
export const DnsRecord = record({
  id: text,
  /** 0: paused. */
  zt: int,
  zjt: text,
  lx: text,
  jxz: recordValue,
  xl: text,
  /** The priority of an MX record. */
  mx: int,
});
export type DnsRecord = Infer<typeof DnsRecord>;

/** Beside the records come the domain's name servers. */
export const getDnsRecords = call('user_ym/get_jxjl', {
  fields: (paging: Pagination, { ym, sou }: { readonly ym: string; readonly sou: string }) => ({
    ...paging,
    ym,
    sou,
  }),
  reply: pageOf(DnsRecord, record({ dns: text })),
});

/** The number of its records. */
export const DnsRecordInfo = record({ ym: text, jx: int });

/** Has the lines `xl` to choose from. Those for many domains at once come without a domain, with `jxhao` "7". */
export const getDnsRecordInfo = call('user_ym/dns_info', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string, { jxhao }: { readonly jxhao?: string } = {}) => ({ ym, jxhao: jxhao || undefined }),
  reply: answerWith(DnsRecordInfo, { xl: texts }).parse,
});

/** A record as the user wants it. */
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

/** Takes the record as it was before. */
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

/** Pauses records with 0, and lets them work again with 1. */
export const pauseDnsRecords = call('user_ym/jiexi_stop', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (ym: string, ids: readonly string[], zt: 0 | 1) => ({ ym, jxid: ids.join(','), zt }),
});

/** A change of a record: what was done, `czlx` and in words `czsm`, and the record's value `ip`. */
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

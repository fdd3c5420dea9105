import { firstOf, type Infer, int, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

/** A template with DNS records, which the user can add to many domains at once. */
export const DnsTemplate = record({
  recordCount: (value, source) => int('sl' in source ? source.sl : value),
  id: text,
  name: firstOf(text, 'mb_mc', 'name'),
  createdAt: firstOf(text, 'sj', 'createdAt'),
});
export type DnsTemplate = Infer<typeof DnsTemplate>;

export const getDnsTemplates = call('user_ym/jxmb_list', {
  method: 'GET',
  fields: (paging: Pagination, sou = '') => ({ ...paging, zt: '0', sou }),
  reply: pageOf(DnsTemplate),
});

/** A record of a template: host `zjt`, type `lx`, value `jlz`, and network `xl`. `DnsRecord` explains the network. */
export const DnsTemplateRecord = record({
  id: text,
  zjt: firstOf(text, 'zjt', 'host'),
  lx: firstOf(text, 'lx', 'type'),
  jlz: firstOf(text, 'jlz', 'jxz', 'value'),
  xl: (value, source) => firstOf(text, 'xl', 'line')(value, source) || '默认',
  /** The priority of an MX record. */
  mx: (value, source) => ('mx' in source ? int(value) : 5),
});
export type DnsTemplateRecord = Infer<typeof DnsTemplateRecord>;

export const isMx = ({ lx }: Pick<DnsTemplateRecord, 'lx'>): boolean => lx.toUpperCase() === 'MX';

/**
 * Returns a record as text that the user can edit: "www|A|1.2.3.4|默认". An MX record also has its priority at the end.
 */
export const toTemplateLine = (row: Omit<DnsTemplateRecord, 'id'>): string =>
  [row.zjt, row.lx, row.jlz, row.xl, ...(isMx(row) ? [row.mx] : [])].join('|');

/** Returns the lines of the edited text, without blank and repeated lines. */
export const templateLines = (text: string): readonly string[] => [
  ...new Set(text.split(/[\r\n]+/).filter((line) => line.trim())),
];

/**
 * Combines each domain with each record of the text, which has one record per line. An example of a result:
 * "a.cn|www|A|1.2.3.4|默认".
 */
export function linesForDomains(domains: readonly string[], text: string): readonly string[] {
  const lines = templateLines(text);
  return domains.flatMap((domain) => lines.map((line) => `${domain}|${line}`));
}

/** A template with its records `jl`. */
export const DnsTemplateDetail = record({
  id: text,
  name: firstOf(text, 'name', 'mb_mc'),
  jl: firstOf(list(DnsTemplateRecord), 'jl', 'data'),
});
export type DnsTemplateDetail = Infer<typeof DnsTemplateDetail>;

/** Returns null if the template doesn't exist. */
export const getDnsTemplate = call('user_ym/jxmb_info', {
  canRetry: true,
  method: 'GET',
  fields: (id: string) => ({ id }),
  reply: (json) => DnsTemplateDetail(json.data),
});

type Records = readonly DnsTemplateRecord[];
const priority = (row: DnsTemplateRecord): number => (isMx(row) ? row.mx : 0);

/** If `code` is -1 and `data.code` is 2, the account has reached the maximum number of templates. */
const DnsTemplateAnswer = answerWith(record({ code: int }));

export const addDnsTemplate = call('user_ym/jxmb_save', {
  onlyCode1: true,
  idempotencyKey: ['mc'],
  returnRefusal: true,
  fields: (name: string, records: Records) => ({
    mc: name,
    jl: records.map((each) => ({ ...each, id: undefined, mx: priority(each) })),
  }),
  reply: DnsTemplateAnswer.parse,
});

/** Saves the records of an existing template. Records without an id are new. */
export const saveDnsTemplateRecords = call('user_ym/jxmb_save', {
  onlyCode1: true,
  idempotencyKey: ['name', 'id'],
  returnRefusal: true,
  fields: (id: string, name: string, records: Records) => ({
    id,
    name,
    jl: records.map((each) => ({ ...each, id: each.id || undefined, mx: priority(each) })),
  }),
  reply: DnsTemplateAnswer.parse,
});

export const deleteDnsTemplate = call('user_ym/jxmb_del', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

export const renameDnsTemplate = call('user_ym/jxmb_editmc', {
  idempotencyKey: 'repeatable',
  fields: (id: string, mc: string) => ({ id, mc }),
});

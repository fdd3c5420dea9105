import { firstOf, int, list, type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { pageOf, resp } from '../replies';

/** A template of the account: records under a name, to be made for many domains at once. */
export const RespAnalysisTemplateListData = record({
  recordCount: (value, source) => int('sl' in source ? source.sl : value),
  id: text,
  name: firstOf(text, 'mb_mc', 'name'),
  createdAt: firstOf(text, 'sj', 'createdAt'),
});
export type RespAnalysisTemplateListData = Of<typeof RespAnalysisTemplateListData>;

export const analysisTemplateList = call('user_ym/jxmb_list', {
  method: 'GET',
  fields: (paging: Paging, sou = '') => ({ ...paging, zt: '0', sou }),
  reply: pageOf(RespAnalysisTemplateListData),
});

/** A record for the host `zjt`, of the type `lx`, with the value `jlz`, on the line `xl`. */
export const RespAnalysisTemplateRecord = record({
  id: text,
  zjt: firstOf(text, 'zjt', 'host'),
  lx: firstOf(text, 'lx', 'type'),
  jlz: firstOf(text, 'jlz', 'jxz', 'value'),
  xl: (value, source) => firstOf(text, 'xl', 'line')(value, source) || '默认',
  /** The priority of an MX record. */
  mx: (value, source) => ('mx' in source ? int(value) : 5),
});
export type RespAnalysisTemplateRecord = Of<typeof RespAnalysisTemplateRecord>;

export const isMx = ({ lx }: Pick<RespAnalysisTemplateRecord, 'lx'>): boolean => lx.toUpperCase() === 'MX';

/** A record as the line that a user can edit: "www|A|1.2.3.4|默认". */
export const toTemplateLine = (row: Omit<RespAnalysisTemplateRecord, 'id'>): string =>
  [row.zjt, row.lx, row.jlz, row.xl, ...(isMx(row) ? [row.mx] : [])].join('|');

/** The edited lines: blank ones and repeated ones count for nothing. */
export const parseTemplateTextLines = (text: string): readonly string[] => [
  ...new Set(text.split(/[\r\n]+/).filter((line) => line.trim())),
];

/** Each line for each domain. */
export function expandEditableSubmitLines(domains: readonly string[], text: string): readonly string[] {
  const lines = parseTemplateTextLines(text);
  return domains.flatMap((domain) => lines.map((line) => `${domain}|${line}`));
}

export const RespAnalysisTemplateInfoData = record({
  id: text,
  name: firstOf(text, 'name', 'mb_mc'),
  jl: firstOf(list(RespAnalysisTemplateRecord), 'jl', 'data'),
});
export type RespAnalysisTemplateInfoData = Of<typeof RespAnalysisTemplateInfoData>;

/** Null when there is no such template. */
export const analysisTemplateInfo = call('user_ym/jxmb_info', {
  method: 'GET',
  fields: (id: string) => ({ id }),
  reply: (json) => RespAnalysisTemplateInfoData(json.data),
});

type Records = readonly RespAnalysisTemplateRecord[];
const priority = (row: RespAnalysisTemplateRecord): number => (isMx(row) ? row.mx : 0);

/** With code -1 and the `data.code` 2 the account has as many templates as it may. */
const RespTemplateSave = resp(record({ code: int }));

export const analysisTemplateSaveNew = call('user_ym/jxmb_save', {
  binding: true,
  mayRefuse: true,
  fields: (name: string, records: Records) => ({
    mc: name,
    jl: records.map((each) => ({ ...each, id: undefined, mx: priority(each) })),
  }),
  reply: RespTemplateSave.of,
});

/** Records without an id are new. */
export const analysisTemplateSaveRecords = call('user_ym/jxmb_save', {
  binding: true,
  mayRefuse: true,
  fields: (id: string, name: string, records: Records) => ({
    id,
    name,
    jl: records.map((each) => ({ ...each, id: each.id || undefined, mx: priority(each) })),
  }),
  reply: RespTemplateSave.of,
});

export const analysisTemplateDelete = call('user_ym/jxmb_del', {
  binding: true,
  mayRefuse: true,
  fields: (id: string) => ({ id }),
});

export const analysisTemplateRename = call('user_ym/jxmb_editmc', {
  binding: true,
  fields: (id: string, mc: string) => ({ id, mc }),
});

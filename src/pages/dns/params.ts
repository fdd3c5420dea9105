import { flag, int, type Of, optional, or, record, text, texts } from '#/base/record';

/** `index` is 0 for the records, 1 for the name servers. */
export const DomainDetailDnsPageParams = record({ ym: text, index: int });
export type DomainDetailDnsPageParams = Of<typeof DomainDetailDnsPageParams>;

/** A new record of the domain, or with `isEdit` one to be changed. */
export interface DomainDetailDnsParseAddPageParams {
  readonly ym: string;
  readonly isEdit: boolean;
  readonly id?: string;
  readonly host?: string;
  readonly type?: string;
  readonly record?: string;
  readonly line?: string;
  readonly mx?: number;
}

export const DnsAddOrEditPageParams = record({
  isEdit: flag,
  domain: optional(text),
  currentDns: optional(text),
  dnsList: optional(texts),
});
export type DnsAddOrEditPageParams = Of<typeof DnsAddOrEditPageParams>;

export const AnalysisTemplateEditParams = record({ id: text, name: text });
export type AnalysisTemplateEditParams = Of<typeof AnalysisTemplateEditParams>;

export const AnalysisTemplateRecordEditParams = record({
  id: text,
  host: text,
  type: or(text, 'A'),
  value: text,
  line: or(text, '默认'),
  mx: (value) => (value === undefined ? 5 : int(value)),
});
export type AnalysisTemplateRecordEditParams = Of<typeof AnalysisTemplateRecordEditParams>;

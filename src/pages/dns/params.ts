import { flag, int, type Of, optional, or, record, text, texts } from '#/base/record';

/** `index` is 0 for the records, 1 for the name servers. */
export const DomainDetailDnsPageParams = record({ ym: text, index: int });
export type DomainDetailDnsPageParams = Of<typeof DomainDetailDnsPageParams>;

/** A new record of the domain, or with `isEdit` one to be changed. */
export const DomainDetailDnsParseAddPageParams = record({
  ym: text,
  isEdit: flag,
  id: optional(text),
  host: optional(text),
  type: optional(text),
  record: optional(text),
  line: optional(text),
  mx: optional(int),
});
export type DomainDetailDnsParseAddPageParams = Of<typeof DomainDetailDnsParseAddPageParams>;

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

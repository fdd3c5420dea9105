import { flag, type Infer, int, optional, record, text, texts, withDefault } from '#/base/record';

/** `index` is the tab: 0 for the DNS records, 1 for the name servers. */
export const DomainDnsParams = record({ ym: text, index: int });
export type DomainDnsParams = Infer<typeof DomainDnsParams>;

/** Adds a record to the domain. With `isEdit`, changes the record that the other fields describe. */
export interface DnsRecordEditParams {
  readonly ym: string;
  readonly isEdit: boolean;
  readonly id?: string;
  readonly host?: string;
  readonly type?: string;
  readonly record?: string;
  readonly line?: string;
  readonly mx?: number;
}

export const NameServerSetEditParams = record({
  isEdit: flag,
  domain: optional(text),
  currentDns: optional(text),
  dnsList: optional(texts),
});
export type NameServerSetEditParams = Infer<typeof NameServerSetEditParams>;

export const DnsTemplateEditParams = record({ id: text, name: text });
export type DnsTemplateEditParams = Infer<typeof DnsTemplateEditParams>;

export const DnsTemplateRecordEditParams = record({
  id: text,
  host: text,
  type: withDefault(text, 'A'),
  value: text,
  line: withDefault(text, '默认'),
  mx: (value) => (value === undefined ? 5 : int(value)),
});
export type DnsTemplateRecordEditParams = Infer<typeof DnsTemplateRecordEditParams>;

import { app, data, domains, json, link, nothing, text } from '#/navigation';

const params = () => import('./params');

// --- One domain ---

export const domainDns = link(
  '/app/user/domain/domain_detail_dns',
  () => import('./domain_dns_page'),
  data(json(params, 'DomainDnsParams')),
);
/** Hands back true when the record was saved. */
export const dnsRecordEdit = app(
  '/app/user/domain/domain_detail_dns_parse_add',
  () => import('./dns_record_edit_page'),
);
// What was changed of a domain.
export const nameServerLog = link(
  '/app/user/domain/log/dns',
  () => import('./name_server_log_page'),
  data(text),
);
export const dnsRecordLog = link(
  '/app/user/domain/log/analysis',
  () => import('./dns_record_log_page'),
  data(text),
);

// --- Name servers ---

export const nameServerUpdate = link(
  '/app/user/domain/dns_update',
  () => import('./name_server_update_page'),
  data(domains),
);
export const nameServerSetEdit = link(
  '/app/user/domain/dns_add',
  () => import('./name_server_set_edit_page'),
  data(json(params, 'NameServerSetEditParams')),
);
export const nameServerSetList = link(
  '/app/user/domain/dns_manage',
  () => import('./name_server_set_list_page'),
  nothing,
);

// --- Records of many domains ---

export const batchDnsRecords = link(
  '/app/user/domain/analysis',
  () => import('./batch_dns_records_page'),
  data(domains),
);
export const clearDnsRecords = link(
  '/app/user/domain/analysis_clear',
  () => import('./clear_dns_records_page'),
  data(domains),
);
export const batchDnsRecordsResult = app(
  '/app/user/domain/analysis_result',
  () => import('./batch_dns_records_result_page'),
);

// --- Templates of records ---

export const dnsTemplateManage = link(
  '/app/user/domain/analysis_template_manage',
  () => import('./dns_template_manage_page'),
  nothing,
);
/** A new template, or one to be changed; hands back its name. */
export const dnsTemplateEdit = link(
  '/app/user/domain/analysis_template_add',
  () => import('./dns_template_edit_page'),
  data(json(params, 'DnsTemplateEditParams', (id) => ({ id }))),
);
/** Hands back the record. */
export const dnsTemplateRecordEdit = link(
  '/app/user/domain/analysis_template_record_edit',
  () => import('./dns_template_record_edit_page'),
  data(json(params, 'DnsTemplateRecordEditParams')),
);

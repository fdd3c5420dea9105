import { app, data, domains, json, link, nothing, text } from '#/navigation';

const params = () => import('./params');

// --- One domain ---

export const domainDetailDns = link(
  '/app/user/domain/domain_detail_dns',
  () => import('./domain_detail_dns_page'),
  data(json(params, 'DomainDetailDnsPageParams')),
);
/** Hands back true when the record was saved. */
export const domainDetailDnsParseAdd = app(
  '/app/user/domain/domain_detail_dns_parse_add',
  () => import('./domain_detail_dns_parse_add_page'),
);
// What was changed of a domain.
export const dnsLog = link('/app/user/domain/log/dns', () => import('./dns_log_page'), data(text));
export const analysisLog = link(
  '/app/user/domain/log/analysis',
  () => import('./analysis_log_page'),
  data(text),
);

// --- Name servers ---

export const dnsUpdate = link(
  '/app/user/domain/dns_update',
  () => import('./dns_update_page'),
  data(domains),
);
export const dnsAdd = link(
  '/app/user/domain/dns_add',
  () => import('./dns_add_page'),
  data(json(params, 'DnsAddOrEditPageParams')),
);
export const dnsManage = link('/app/user/domain/dns_manage', () => import('./dns_manage_page'), nothing);

// --- Records of many domains ---

export const domainAnalysis = link(
  '/app/user/domain/analysis',
  () => import('./domain_analysis_page'),
  data(domains),
);
export const domainClearAnalysis = link(
  '/app/user/domain/analysis_clear',
  () => import('./domain_clear_analysis_page'),
  data(domains),
);
export const batchAnalysisResult = app(
  '/app/user/domain/analysis_result',
  () => import('./batch_analysis_result_page'),
);

// --- Templates of records ---

export const analysisTemplateManage = link(
  '/app/user/domain/analysis_template_manage',
  () => import('./analysis_template_manage_page'),
  nothing,
);
/** A new template, or one to be changed; hands back its name. */
export const analysisTemplateEdit = link(
  '/app/user/domain/analysis_template_add',
  () => import('./analysis_template_edit_page'),
  data(json(params, 'AnalysisTemplateEditParams', (id) => ({ id }))),
);
/** Hands back the record. */
export const analysisTemplateRecordEdit = link(
  '/app/user/domain/analysis_template_record_edit',
  () => import('./analysis_template_record_edit_page'),
  data(json(params, 'AnalysisTemplateRecordEditParams')),
);

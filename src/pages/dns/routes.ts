import type { RespAnalysisTemplateRecord } from '#/api/dns/templates';
import { app, data, domains, json, link, nothing, text } from '#/navigation';
import type { OperateResultPageParams } from '../portfolio/params';
import { soon } from '../start/routes';
import type { DomainDetailDnsParseAddPageParams } from './params';

const params = () => import('./params');

// --- One domain ---

export const domainDetailDns = link(
  '/app/user/domain/domain_detail_dns',
  soon,
  data(json(params, 'DomainDetailDnsPageParams')),
);
/** Hands back true when the record was saved. */
export const domainDetailDnsParseAdd = app(
  '/app/user/domain/domain_detail_dns_parse_add',
  soon<boolean, DomainDetailDnsParseAddPageParams>,
);
// What was changed of a domain.
export const dnsLog = link('/app/user/domain/log/dns', soon, data(text));
export const analysisLog = link('/app/user/domain/log/analysis', soon, data(text));

// --- Name servers ---

export const dnsUpdate = link('/app/user/domain/dns_update', soon, data(domains));
export const dnsAdd = link('/app/user/domain/dns_add', soon, data(json(params, 'DnsAddOrEditPageParams')));
export const dnsManage = link('/app/user/domain/dns_manage', soon, nothing);

// --- Records of many domains ---

export const domainAnalysis = link('/app/user/domain/analysis', soon, data(domains));
export const domainClearAnalysis = link('/app/user/domain/analysis_clear', soon, data(domains));
export const batchAnalysisResult = app(
  '/app/user/domain/analysis_result',
  soon<void, OperateResultPageParams>,
);

// --- Templates of records ---

export const analysisTemplateManage = link('/app/user/domain/analysis_template_manage', soon, nothing);
/** A new template, or one to be changed; hands back its name. */
export const analysisTemplateEdit = link(
  '/app/user/domain/analysis_template_add',
  soon<string>,
  data(json(params, 'AnalysisTemplateEditParams', (id) => ({ id }))),
);
/** Hands back the record. */
export const analysisTemplateRecordEdit = link(
  '/app/user/domain/analysis_template_record_edit',
  soon<RespAnalysisTemplateRecord>,
  data(json(params, 'AnalysisTemplateRecordEditParams')),
);

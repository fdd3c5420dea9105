/*
 * Connects the paths of the DNS pages with the modules that show them. Each route gets a function
 * that imports its page, so the page's code isn't loaded together with this list. The link routes
 * also describe their parameter, while the internal routes have no such description.
 */
import {
  dataParam,
  domains,
  internalRoute,
  json,
  linkRoute,
  noParams,
  recordParam,
  text,
} from '#/navigation';

/**
 * A function, so `./params` isn't imported when this module loads. The routes name what they need
 * from it as text, such as 'DomainDnsParams', so a renaming there has to be repeated here.
 */
const params = () => import('./params');

// --- One domain ---

export const domainDns = linkRoute(
  '/app/user/domain/domain_detail_dns',
  () => import('./domain_dns_page'),
  recordParam(params, 'DomainDnsParams'),
);
export const dnsRecordEdit = internalRoute(
  '/app/user/domain/domain_detail_dns_parse_add',
  () => import('./dns_record_edit_page'),
);
// The change logs of a domain.
export const nameServerLog = linkRoute(
  '/app/user/domain/log/dns',
  () => import('./name_server_log_page'),
  dataParam(text),
);
/**
 * In the paths of the two logs, `analysis` stands for the DNS records and `dns` for the name
 * servers.
 */
export const dnsRecordLog = linkRoute(
  '/app/user/domain/log/analysis',
  () => import('./dns_record_log_page'),
  dataParam(text),
);

// --- Name servers ---

export const nameServerUpdate = linkRoute(
  '/app/user/domain/dns_update',
  () => import('./name_server_update_page'),
  dataParam(domains),
);
/**
 * Takes JSON, unlike the route above, which takes a list of domains.
 */
export const nameServerSetEdit = linkRoute(
  '/app/user/domain/dns_add',
  () => import('./name_server_set_edit_page'),
  dataParam(json(params, 'NameServerSetEditParams')),
);
export const nameServerSetList = linkRoute(
  '/app/user/domain/dns_manage',
  () => import('./name_server_set_list_page'),
  noParams,
);

// --- Records of many domains ---

export const batchDnsRecords = linkRoute(
  '/app/user/domain/analysis',
  () => import('./batch_dns_records_page'),
  dataParam(domains),
);
export const clearDnsRecords = linkRoute(
  '/app/user/domain/analysis_clear',
  () => import('./clear_dns_records_page'),
  dataParam(domains),
);
/**
 * Without a description of a parameter, unlike the two link routes above, which take domains.
 */
export const batchDnsRecordsResult = internalRoute(
  '/app/user/domain/analysis_result',
  () => import('./batch_dns_records_result_page'),
);

// --- Templates with DNS records ---

export const dnsTemplateManage = linkRoute(
  '/app/user/domain/analysis_template_manage',
  () => import('./dns_template_manage_page'),
  noParams,
);
/** Creates or edits a template. The page returns the name of the saved template. */
export const dnsTemplateEdit = linkRoute(
  '/app/user/domain/analysis_template_add',
  () => import('./dns_template_edit_page'),
  dataParam(json(params, 'DnsTemplateEditParams', (id) => ({ id }))),
);
/** The page returns the edited record. The template page saves it. */
export const dnsTemplateRecordEdit = linkRoute(
  '/app/user/domain/analysis_template_record_edit',
  () => import('./dns_template_record_edit_page'),
  dataParam(json(params, 'DnsTemplateRecordEditParams')),
);

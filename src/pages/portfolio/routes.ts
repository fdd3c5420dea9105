import { app, data, domains, json, keys, lines, link, maybe, nothing, outcome, whole } from '#/navigation';

// --- The account's domains ---

/** Begins with the tab of this number. */
export const myDomains = link('/app/user/domain/my_domains', () => import('./my_domains_page'), data(whole));
export const myDomainsSearch = link(
  '/app/user/domain/my_domains_search_result',
  () => import('./my_domains_search_page'),
  data(json(() => import('../search/params'), 'DomainSearchParams')),
);
export const batchExport = link(
  '/app/user/domain/batch_export',
  () => import('./batch_export_page'),
  data(lines),
);
/** Domains that were registered a moment ago can still be given back. */
export const newDomainDelete = link(
  '/app/user/domain/newreg/delete',
  () => import('./new_domain_delete_page'),
  data(domains),
);
export const newDomainDeleteResult = app(
  '/app/user/domain/newreg/delete/result',
  () => import('./new_domain_delete_result_page'),
);
export const operateResult = outcome(
  '/app/user/domain/operate_result',
  () => import('./operate_result_page'),
);

// --- Groups and remarks ---

/** `fs` says of which kind the groups are. */
export const batchSetGroup = link(
  '/app/user/domain/batch_set_group',
  () => import('./batch_set_group_page'),
  keys({ data: domains, fs: maybe }),
);
export const groupManage = link(
  '/app/user/domain/group_manage',
  () => import('./group_manage_page'),
  nothing,
);
export const batchSetRemark = link(
  '/app/user/domain/batch_set_remark',
  () => import('./batch_set_remark_page'),
  data(domains),
);
export const remarkManage = link(
  '/app/user/domain/remark_manage',
  () => import('./remark_manage_page'),
  nothing,
);

// --- Put by, and followed ---

export const collectedDomains = link(
  '/app/user/domain/my_collect',
  () => import('./collected_domains_page'),
  nothing,
);
export const followedListings = link(
  '/app/user/domain/follow',
  () => import('./followed_listings_page'),
  nothing,
);

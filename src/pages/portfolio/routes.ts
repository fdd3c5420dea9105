import {
  dataParam,
  domains,
  internalRoute,
  lines,
  linkRoute,
  namedParams,
  noParams,
  optionalText,
  outcomeRoute,
  recordParam,
  wholeNumber,
} from '#/navigation';

// --- The account's domains ---

/** The argument is the index of the tab that is selected at first. */
export const myDomains = linkRoute(
  '/app/user/domain/my_domains',
  () => import('./my_domains_page'),
  dataParam(wholeNumber),
);
export const myDomainsSearch = linkRoute(
  '/app/user/domain/my_domains_search_result',
  () => import('./my_domains_search_page'),
  recordParam(() => import('../search/params'), 'DomainSearchParams'),
);
export const batchExport = linkRoute(
  '/app/user/domain/batch_export',
  () => import('./batch_export_page'),
  dataParam(lines),
);
/** The page on which the user gives newly registered domains back to the registry. */
export const newDomainDelete = linkRoute(
  '/app/user/domain/newreg/delete',
  () => import('./new_domain_delete_page'),
  dataParam(domains),
);
export const newDomainDeleteResult = internalRoute(
  '/app/user/domain/newreg/delete/result',
  () => import('./new_domain_delete_result_page'),
);
export const operateResult = outcomeRoute(
  '/app/user/domain/operate_result',
  () => import('./operate_result_page'),
);

// --- Groups and remarks ---

/**
 * `fs` says which list contains the domains: "0" the account's own domains, "1" fixed-price listings, "2" auctions, "3"
 * backorders.
 */
export const batchSetGroup = linkRoute(
  '/app/user/domain/batch_set_group',
  () => import('./batch_set_group_page'),
  namedParams({ data: domains, fs: optionalText }),
);
export const groupManage = linkRoute(
  '/app/user/domain/group_manage',
  () => import('./group_manage_page'),
  noParams,
);
export const batchSetRemark = linkRoute(
  '/app/user/domain/batch_set_remark',
  () => import('./batch_set_remark_page'),
  dataParam(domains),
);
export const remarkManage = linkRoute(
  '/app/user/domain/remark_manage',
  () => import('./remark_manage_page'),
  noParams,
);

// --- Collected domains and followed listings ---

export const collectedDomains = linkRoute(
  '/app/user/domain/my_collect',
  () => import('./collected_domains_page'),
  noParams,
);
export const followedListings = linkRoute(
  '/app/user/domain/follow',
  () => import('./followed_listings_page'),
  noParams,
);

import { data, link, nothing, text } from '#/navigation';

export const setting = link('/app/setting', () => import('./setting_page'), nothing);
export const languageChange = link('/app/language', () => import('./language_change_page'), nothing);
export const devicePermissions = link(
  '/app/sys_permission_set',
  () => import('./device_permissions_page'),
  nothing,
);
export const aboutUs = link('/app/about_us', () => import('./about_us_page'), nothing);
export const updateLog = link('/app/update_log', () => import('./update_log_page'), nothing);
export const networkDiagnostics = link(
  '/app/setting/network_diagnostics',
  () => import('./network_diagnostics_page'),
  nothing,
);
/** A text by its key, such as "jpzhsjgz". */
export const settingText = link('/app/setting/text', () => import('./setting_text_page'), data(text));

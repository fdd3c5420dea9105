/*
 * Connects the links of the settings section with their pages. Each page is imported when its
 * route asks for it, so other modules can refer to a route without loading the page. Except for
 * `settingText`, the routes take no arguments.
 */
import { dataParam, linkRoute, noParams, text } from '#/navigation';

export const setting = linkRoute('/app/setting', () => import('./setting_page'), noParams);
export const languageChange = linkRoute('/app/language', () => import('./language_change_page'), noParams);
export const devicePermissions = linkRoute(
  '/app/sys_permission_set',
  () => import('./device_permissions_page'),
  noParams,
);
export const aboutUs = linkRoute('/app/about_us', () => import('./about_us_page'), noParams);
export const updateLog = linkRoute('/app/update_log', () => import('./update_log_page'), noParams);
export const networkDiagnostics = linkRoute(
  '/app/setting/network_diagnostics',
  () => import('./network_diagnostics_page'),
  noParams,
);
/** Shows a text of the app. The argument is the key of the text, such as "jpzhsjgz". */
export const settingText = linkRoute(
  '/app/setting/text',
  () => import('./setting_text_page'),
  dataParam(text),
);

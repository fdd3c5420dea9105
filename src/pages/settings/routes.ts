import { data, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

export const setting = link('/app/setting', soon, nothing);
export const languageChange = link('/app/language', soon, nothing);
export const sysPermissionSet = link('/app/sys_permission_set', soon, nothing);
export const aboutUs = link('/app/about_us', soon, nothing);
export const updateLog = link('/app/update_log', soon, nothing);
export const networkDiagnostics = link('/app/setting/network_diagnostics', soon, nothing);
/** A text by its key, such as "jpzhsjgz". */
export const settingText = link('/app/setting/text', soon, data(text));

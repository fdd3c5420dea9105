import { host, type LaunchMode } from './host';

/** These would run or read something here, or start any part of another app. */
const REFUSED =
  /^(?:javascript|vbscript|data|blob|file|filesystem|content|about|view-source|intent|android-app):$/;

/** Whether an address may leave the app, or a page of the web: anybody may have written it. */
export const isSafeUrl = (address: string): boolean =>
  URL.canParse(address) && !REFUSED.test(new URL(address).protocol);

/** Opens an address in the app that is made for it; false when there is none. */
export const openUrl = async (url: string, mode: LaunchMode = 'platformDefault'): Promise<boolean> =>
  isSafeUrl(url) && host.openUrl({ url, mode });

import { host, type LaunchMode } from './host';

/**
 * The app opens no address with these schemes. They could run code in this app, read its files, or start any part of
 * another app.
 */
const REFUSED =
  /^(?:javascript|vbscript|data|blob|file|filesystem|content|about|view-source|intent|android-app):$/;

/**
 * Whether this address may be opened in another app or in an embedded web page. Addresses can come from untrusted
 * sources.
 */
export const isSafeUrl = (address: string): boolean =>
  URL.canParse(address) && !REFUSED.test(new URL(address).protocol);

/**
 * Opens an address in the app that handles it. Resolves to false if there is no such app, or if the address isn't safe.
 */
export const openUrl = async (url: string, mode: LaunchMode = 'platformDefault'): Promise<boolean> =>
  isSafeUrl(url) && host.openUrl({ url, mode });

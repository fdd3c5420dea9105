import { type Brand, currentBrand, settings } from './settings';

// Which pages of the web are the registrar's own. Anybody can name an address, so only its host counts.

const isWithin = (host: string, domain: string): boolean => host === domain || host.endsWith(`.${domain}`);

const isKorvanHost = (host: string): boolean =>
  isWithin(host, settings.KORVAN_DOMAIN) || isMatchCurrentApiHost(host, 'korvan');
export const isSorviHost = (host: string): boolean =>
  isWithin(host, settings.SORVI_DOMAIN) || isMatchCurrentApiHost(host, 'sorvi');
/** The site with the histories of domains. */
const isFenloHost = (host: string): boolean => isWithin(host, settings.HISTORY_DOMAIN);

export const isBrandHost = (host: string): boolean => isKorvanHost(host) || isSorviHost(host);
export const isOwnHost = (host: string): boolean => isBrandHost(host) || isFenloHost(host);

/** Only the registrar's own servers and pages get to know of the device and its user, and nobody on the way. */
export const isTrusted = (url: URL): boolean =>
  isOwnHost(url.hostname) && (url.protocol === 'https:' || isSandbox(url));

/** It has no certificate. */
export const isSandbox = ({ origin }: URL): boolean => origin === new URL(settings.API_URL).origin;

/** Each build speaks to an API of its own brand. */
const isMatchCurrentApiHost = (host: string, brand: Brand): boolean =>
  currentBrand() === brand && isWithin(host, new URL(settings.API_URL).hostname);

/** An address of the web in its parts; nothing for other schemes, and for what is no address. */
export function parseWebUrl(address: string): URL | undefined {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  return url && /^https?:$/.test(url.protocol) ? url : undefined;
}

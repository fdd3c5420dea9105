import { type Brand, currentBrand, settings } from './settings';

// Decides whether a web page belongs to the registrar. Only the host counts, because anybody can write the rest of an
// address.

const isWithin = (host: string, domain: string): boolean => host === domain || host.endsWith(`.${domain}`);

const isKorvanHost = (host: string): boolean =>
  isWithin(host, settings.KORVAN_DOMAIN) || isMatchCurrentApiHost(host, 'korvan');
export const isSorviHost = (host: string): boolean =>
  isWithin(host, settings.SORVI_DOMAIN) || isMatchCurrentApiHost(host, 'sorvi');
/** The site with the histories of domains. */
const isFenloHost = (host: string): boolean => isWithin(host, settings.HISTORY_DOMAIN);

export const isBrandHost = (host: string): boolean => isKorvanHost(host) || isSorviHost(host);
export const isOwnHost = (host: string): boolean => isBrandHost(host) || isFenloHost(host);

/**
 * Whether the address may receive data about the device and its user. It must be one of the registrar's own hosts, with
 * an encrypted connection. Only the configured API server may be without encryption.
 */
export const isTrusted = (url: URL): boolean =>
  isOwnHost(url.hostname) && (url.protocol === 'https:' || isSandbox(url));

/** Whether the address is on the configured API server. If this server is a sandbox, it has no encrypted connections. */
export const isSandbox = ({ origin }: URL): boolean => origin === new URL(settings.API_URL).origin;

/**
 * Whether this build is for `brand`, and the host belongs to the configured API. Each build uses only the API of its
 * own brand.
 */
const isMatchCurrentApiHost = (host: string, brand: Brand): boolean =>
  currentBrand() === brand && isWithin(host, new URL(settings.API_URL).hostname);

/** Parses an HTTP or HTTPS address. Returns undefined for other schemes and for invalid addresses. */
export function parseWebUrl(address: string): URL | undefined {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  return url && /^https?:$/.test(url.protocol) ? url : undefined;
}

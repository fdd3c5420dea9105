/**
 * Replaces a package that `tough-cookie` uses to find the registrable domain of a host. The cookie jar needs it to
 * reject cookies for a whole suffix such as "com.cn".
 *
 * The package contains a list of all suffixes, which is larger than the rest of the app. Here, the last two parts of
 * the host are enough: all cookies come from the registrar, and are only sent to the registrar.
 */
export function getDomain(host: string): string | null {
  const names = host.split('.').slice(-2);
  return names.length < 2 || /^\d+$/.test(names[1]!) ? null : names.join('.');
}

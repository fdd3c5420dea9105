/**
 * Stands in for a package that `tough-cookie` asks which part of a host somebody can own, so that no site sets cookies for
 * all of "com.cn". Its list of all suffixes is larger than the rest of the app; here cookies come from the registrar alone
 * and go back to it alone, so two names make a domain.
 */
export function getDomain(host: string): string | null {
  const names = host.split('.').slice(-2);
  return names.length < 2 || /^\d+$/.test(names[1]!) ? null : names.join('.');
}

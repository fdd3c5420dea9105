import { toCompareKey } from '#/base/domain_names';
import { parseJson } from '#/base/json';
import { decodeUrlText } from '#/base/plain_text';
import { isJsonObject } from '#/base/record';
import { targetsOfItem } from '#/state/idempotent_call';

/**
 * Removes ids and domains from the arguments in an address, wherever they are: in a list such as "a.com,b.com", or in a
 * record as JSON. `targets` are converted with `toCompareKey`. Everything else stays as it was written.
 */
export function withoutTargets(address: string, targets: ReadonlySet<string>): string {
  const [path = '', query] = address.split(/\?(.*)/s, 2);
  if (!query) return address;
  const left = query.split('&').flatMap((argument) => {
    const [key = '', written = ''] = argument.split('=', 2);
    const before = decodeUrlText(written);
    const after = removeFrom(before, targets);
    if (after === before) return argument;
    return after ? `${key}=${encodeURIComponent(after)}` : [];
  });
  return left.length > 0 ? `${path}?${left.join('&')}` : path;
}

function removeFrom(argument: string, targets: ReadonlySet<string>): string {
  const inText = (text: string): string => {
    const separator = text.includes('\n') ? '\n' : ',';
    const items = text.split(separator);
    const left = items.filter((item) => !targets.has(toCompareKey(item.split('|')[0]!)));
    return left.length < items.length ? left.join(separator) : text;
  };
  const inValue = (value: unknown): unknown => {
    if (typeof value === 'string') return inText(value);
    if (Array.isArray(value))
      return value.filter((item) => !targetsOfItem(item).some((name) => targets.has(name)));
    if (!isJsonObject(value)) return value;
    return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, inValue(part)]));
  };
  if (!/^[[{]/.test(argument)) return inText(argument);
  try {
    const value = parseJson(argument);
    const after = JSON.stringify(inValue(value));
    return after === JSON.stringify(value) ? argument : after;
  } catch {
    return inText(argument);
  }
}

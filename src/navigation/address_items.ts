import { domainKeyOf } from '#/base/domain_names';
import { isJsonObject, text } from '#/base/record';
import { parseJsonArgument } from './route_params';

/**
 * Removes these ids and domains from the arguments in an address. An argument can be a list such as "a.com,b.com", or a
 * record as JSON. `targets` contains the ids and domains, converted with `toCompareKey`.
 */
export function withoutTargets(address: string, targets: ReadonlySet<string>): string {
  const [path = '', query] = address.split(/\?(.*)/s, 2);
  const left = new URLSearchParams(query);
  let isChanged = false;
  for (const [key, before] of new URLSearchParams(query)) {
    const after = removeFrom(before, targets);
    if (after === before) continue;
    isChanged = true;
    if (after) left.set(key, after);
    else left.delete(key);
  }
  if (!isChanged) return address;
  // Not `left.size`: Chromium has it only since version 113.
  return left.toString() ? `${path}?${left}` : path;
}

function removeFrom(argument: string, targets: ReadonlySet<string>): string {
  const isTarget = (line: unknown) => targets.has(domainKeyOf(text(line)));
  const inValue = (value: unknown): unknown => {
    if (typeof value === 'string') return removeFrom(value, targets);
    if (Array.isArray(value)) return value.filter((item) => !isTarget(item));
    if (!isJsonObject(value)) return value;
    return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, inValue(part)]));
  };
  const record = parseJsonArgument(argument);
  if (record) {
    const after = JSON.stringify(inValue(record));
    return after === JSON.stringify(record) ? argument : after;
  }
  const items = argument.split(/[,\r\n]/);
  const left = items.filter((item) => !isTarget(item));
  return left.length < items.length ? left.join(argument.includes(',') ? ',' : '\n') : argument;
}

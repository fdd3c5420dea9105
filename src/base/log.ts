import { FIELDS, HEADERS } from './wire_names';

type LogsMode = 'debug' | 'warning' | 'info' | 'error';

/**
 * Tells developers what happens, never in the way of the app: it doesn't throw, shows no secret, and says nothing but
 * errors outside development. Log lines are not for users, so they don't pass `t`.
 */
export function log(message: unknown, mode: LogsMode = 'debug'): void {
  logTitled(message, `LOG ${mode.toUpperCase()}`, mode);
}

/** The same under a title of its own; requests go here directly. */
export function logTitled(content: unknown, title: string, mode: LogsMode = 'info'): void {
  if (mode !== 'error' && import.meta.env.MODE !== 'development') return;
  const write = mode === 'warning' ? 'warn' : mode;
  try {
    console[write](masked(title), asText(content));
  } catch {
    console[write](title, '(unreadable)');
  }
}

function asText(content: unknown): string {
  if (content instanceof Error) return String(masked(content.stack ?? String(content)));
  const own = masked(content ?? null);
  return typeof own === 'string' ? own : JSON.stringify(own, null, 2);
}

// What opens an account or names a person, by the server's names. A link may be long and made so that every part of it
// looks like a beginning: no pattern here may try each of them up to the end.
const SECRET = [
  'xing|ming|xm|hm|sjhm?',
  String.raw`[\w-]{0,40}(?:token|pass|yzm)[\w-]{0,40}|(?:set-)?cookie|authorization|(?:kv)?key|secret|signature|app_sign|${FIELDS.encrypted}`,
  String.raw`mm|re_mm\d?|re_y_mm|glmm|mmbhda\d?|mfacode|sfpz|rzsj|suid|${HEADERS.proof}`,
  String.raw`sfzhm\w*|zjhm|(?:sk)?zhxx|yhzhhm|yhhm|skhm|yinhangzh|zfbzh|qbdz`,
].join('|');
const SECRET_NAME = new RegExp(String.raw`^(?:${SECRET})(?:\[\w*\])?$`, 'i');
/** `name=value`, `name: value` and `"name":"value"`, as addresses, forms and JSON have them. */
const SECRET_IN_TEXT = new RegExp(
  String.raw`(?<![\w-])((?:${SECRET})(?:\[\w*\])?\\*["']?\s*[=:：]\s*)("(?:\\.|[^"\\])*"|\\"(?:(?!\\").)*\\"|[^\n,&}]+)`,
  'gi',
);
/** `domain|code`, in any script: whoever knows the code can move the domain away. It may have any character. */
const TRANSFER_CODE = /([.。．｡][^\s.。．｡|｜]+[^\S\r\n]*[|｜])[^\r\n]+/g;
/** The browser's own complaint quotes what it was to read. */
const UNREADABLE = /^([^"]*)"[^]*"(?=(?:\.{3})? is not valid JSON)/;
const HIDDEN = '***';

/** A copy for the log, with the secrets hidden at any depth, inside texts too. */
export function masked(value: unknown): unknown {
  if (typeof value === 'string')
    return value
      .replace(SECRET_IN_TEXT, `$1${HIDDEN}`)
      .replace(TRANSFER_CODE, `$1${HIDDEN}`)
      .replace(UNREADABLE, `$1${HIDDEN}`);
  if (typeof value !== 'object' || value === null) return value;
  if (value instanceof Uint8Array) return `(${value.length} bytes)`;
  if (Array.isArray(value)) return isSecretHeader(value) ? [value[0], HIDDEN] : value.map(masked);
  return Object.fromEntries(
    Object.entries(value).map(([name, own]) => [name, own && SECRET_NAME.test(name) ? HIDDEN : masked(own)]),
  );
}

const isSecretHeader = ([name, , ...more]: readonly unknown[]): boolean =>
  more.length === 0 && typeof name === 'string' && SECRET_NAME.test(name);

/** The same for what the app sends, where a `code` is one that a person got by message. */
export const maskedRequest = (fields: object): unknown =>
  masked('code' in fields ? { ...fields, code: HIDDEN } : fields);

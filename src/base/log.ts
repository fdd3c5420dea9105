import { FIELDS, HEADERS } from './wire_names';

type LogsMode = 'debug' | 'warning' | 'info' | 'error';

/**
 * Writes a message for developers. It never throws, and it hides secrets. Outside development it writes only errors.
 * Log messages aren't for users, so they aren't translated with `t`.
 */
export function log(message: unknown, mode: LogsMode = 'debug'): void {
  logTitled(message, `LOG ${mode.toUpperCase()}`, mode);
}

/** Like `log`, but with a title of its own. The HTTP client uses it to log requests. */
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

// The server's names for fields that give access to an account or identify a person. An attacker can choose the text of
// a link, so these patterns must be fast for any text. None of them may search up to the end of the text from every
// position.
const SECRET = [
  'xing|ming|xm|hm|sjhm?',
  String.raw`[\w-]{0,40}(?:token|pass|yzm)[\w-]{0,40}|(?:set-)?cookie|authorization|(?:kv)?key|secret|signature|app_sign|${FIELDS.encrypted}`,
  String.raw`mm|re_mm\d?|re_y_mm|glmm|mmbhda\d?|mfacode|sfpz|rzsj|suid|${HEADERS.proof}`,
  String.raw`sfzhm\w*|zjhm|(?:sk)?zhxx|yhzhhm|yhhm|skhm|yinhangzh|zfbzh|qbdz`,
].join('|');
const SECRET_NAME = new RegExp(String.raw`^(?:${SECRET})(?:\[\w*\])?$`, 'i');
/** Matches `name=value`, `name: value` and `"name":"value"`, as in addresses, forms and JSON. */
const SECRET_IN_TEXT = new RegExp(
  String.raw`(?<![\w-])((?:${SECRET})(?:\[\w*\])?\\*["']?\s*[=:：]\s*)("(?:\\.|[^"\\])*"|\\"(?:(?!\\").)*\\"|[^\n,&}]+)`,
  'gi',
);
/**
 * Matches `domain|transfer code`. The domain can be in any script. The transfer code can contain any character. It is
 * secret, because anybody who has it can move the domain to another registrar.
 */
const TRANSFER_CODE = /([.。．｡][^\s.。．｡|｜]+[^\S\r\n]*[|｜])[^\r\n]+/g;
/** The browser's JSON error message quotes the text that it couldn't parse. */
const UNREADABLE = /^([^"]*)"[^]*"(?=(?:\.{3})? is not valid JSON)/;
const HIDDEN = '***';

/** Returns a copy for the log. Secrets are hidden at any depth, and also inside strings. */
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

/** Like `masked`, for fields that the app sends. There, `code` is a verification code, so it is hidden too. */
export const maskedRequest = (fields: object): unknown =>
  masked('code' in fields ? { ...fields, code: HIDDEN } : fields);

import type { Answer } from './endpoints';
import type { Reply } from './reply';

/** Fields that the real server always sends as numbers. */
const NUMBERS: readonly string[] = ['isyzsj'];
const BARE: readonly string[] = ['main/isbd_tsuid'];
/**
 * The fields that contain deposits. If a deposit is 0, the real server leaves out its field. The fields for prices and
 * balances are never left out.
 */
const DEPOSITS: readonly string[] = ['bzj', 'qian1'];

/**
 * Rewrites a reply in the loosest format that a real server may send:
 *
 * - Numbers become text, and an empty list becomes "".
 * - Empty fields are left out.
 * - `data` is JSON inside a text.
 * - In replies to batch operations, the items are in reverse order. Each item contains only the domain instead of the
 * whole line. Refused items are in `err`.
 */
export function toLooseAnswer(path: string, answer: Answer): unknown {
  if (!isReply(answer)) return loose(answer);
  const { ok, x, err, ...more } = answer;
  const { data } = more;
  const items = { ok: outcomes(ok), err: outcomes([...listed(err), ...listed(x)]) };
  const whole = loose(ok || x ? { ...more, ...items } : answer) as Readonly<Record<string, unknown>>;
  if (BARE.includes(path)) return { ...whole, data };
  const isText = typeof whole.data === 'object';
  return isText ? { ...whole, data: JSON.stringify(whole.data) } : whole;
}

const isReply = (answer: Answer): answer is Reply => !Array.isArray(answer);
const listed = (items: unknown): readonly Reply[] => (Array.isArray(items) ? (items as Reply[]) : []);
const outcomes = (items: unknown): readonly Reply[] =>
  listed(items)
    .map((item) => (typeof item.ym === 'string' ? { ...item, ym: item.ym.split('|')[0] } : item))
    .reverse();

function loose(value: unknown): unknown {
  if (typeof value === 'number') return String(value);
  if (Array.isArray(value)) return value.length === 0 ? '' : value.map(loose);
  if (typeof value !== 'object' || value === null) return value;
  const fields = Object.entries(value).filter(([name, each]) => !isEmpty(name, each));
  return Object.fromEntries(
    fields.map(([name, each]) => [name, NUMBERS.includes(name) ? (each as unknown) : loose(each)]),
  );
}

/**
 * Whether the reply leaves out a field, because the field is empty or a deposit of 0. Fields with Chinese names are
 * never left out: they are options of a choice, and an option can have an empty value.
 */
const isEmpty = (name: string, value: unknown): boolean =>
  /^\w+$/.test(name) &&
  (value === '' || value === null || value === undefined || (DEPOSITS.includes(name) && Number(value) === 0));

import { domainToUnicode } from 'node:url';
import type { Form } from './reply';
import { BadRequest } from './request';
import { formatDay, historyOf, suffixOf } from './world';

/** Whether a row matches the value of one request field. */
type Condition<Row> = (row: Row, value: string, form: Form) => boolean;
/**
 * The conditions that the filter of a list supports. The keys are request fields. `filter_forms.ts` offers the
 * conditions to the user.
 */
export type Conditions<Row> = Readonly<Record<string, Condition<Row>>>;

/**
 * Request fields that don't filter: common fields, pagination, sort order, the proof of a captcha (`token`), and `_`,
 * which prevents a cached reply. But if a list defines a condition with one of these names, the field filters this list.
 */
const NO_CONDITIONS = new Set(
  'time kv_app_platform kv_app_name kv_app_ver_code page limit psize fs field order jgpx jgpx2 token _'.split(
    ' ',
  ),
);

/**
 * Returns the rows that match all conditions of a request. Each list calls this function, even if it has no conditions.
 * Throws if the list doesn't know a condition, because then the app has a bug. A real server would ignore the field and
 * return too many rows, which is easy to miss.
 */
export function filterRows<Row>(rows: Iterable<Row>, form: Form, conditions: Conditions<Row> = {}): Row[] {
  const asked = Object.entries(form).filter(
    ([name, value]) => value !== '' && (name in conditions || !NO_CONDITIONS.has(name)),
  );
  for (const [name, value] of asked)
    if (!(name in conditions)) throw new BadRequest(`this list has no condition "${name}" (${value})`);
  return [...rows].filter((row) => asked.every(([name, value]) => conditions[name]!(row, value, form)));
}

function check(value: string, what: RegExp, name: string): string {
  if (!what.test(value)) throw new BadRequest(`"${value}" is no ${name}`);
  return value;
}
const whole = (value: string): number => Number(check(value, /^\d+$/, 'number'));

/** A condition with one or more allowed values, separated by commas. */
export const oneOf =
  <Row>(of: (row: Row) => string | number): Condition<Row> =>
  (row, value) =>
    value.split(',').includes(String(of(row)));

/**
 * A condition whose options have codes. `codes` contains a test for each code. The request contains one or more codes,
 * separated by commas, and a row must pass at least one of their tests.
 */
export const byCode =
  <Row>(codes: Readonly<Record<string, (row: Row) => boolean>>): Condition<Row> =>
  (row, value) =>
    value.split(',').some((code) => {
      if (!(code in codes)) throw new BadRequest(`no form offers the code "${code}"`);
      return codes[code]!(row);
    });

/** A range of days in one field, such as "2026-03-01_2026-03-05". Both ends can be empty. */
export const between =
  <Row>(of: (row: Row) => number): Condition<Row> =>
  (row, value) => {
    const [from = '', to = ''] = value.split('_');
    const own = formatDay(of(row));
    return from <= own && (!to || own <= to);
  };

/** A range of numbers, with one request field for each end: `<name>_1` and `<name>_2`. */
export const numberRange = <Row>(name: string, of: (row: Row) => number): Conditions<Row> => ({
  [`${name}_1`]: (row, value) => of(row) >= whole(value),
  [`${name}_2`]: (row, value) => of(row) <= whole(value),
});

/** A range of dates, with the request fields `<name>_1` and `<name>_2`. Each field contains a day or a year. */
export function dateRange<Row>(name: string, of: (row: Row) => number): Conditions<Row> {
  const both = (row: Row, value: string) => [
    formatDay(of(row)).slice(0, value.length),
    check(value, /^\d{4}(-\d\d-\d\d)?$/, 'day'),
  ];
  const side = (fits: (own: string, asked: string) => boolean): Condition<Row> => {
    return (row, value) => {
      const [own, asked] = both(row, value);
      return fits(own!, asked!);
    };
  };
  return {
    [`${name}_1`]: side((own, asked) => own >= asked),
    [`${name}_2`]: side((own, asked) => own <= asked),
  };
}

const shown = (name: string): string => domainToUnicode(name);
const labelOf = (name: string): string => shown(name).split('.')[0]!;
const wordsOf = (value: string): string[] =>
  value
    .split(/[,\n]/)
    .map((word) => word.trim().toLowerCase())
    .filter(Boolean);

/**
 * Whether a domain contains one of the words. Searches both spellings of the domain: in Punycode and in Unicode, such
 * as "中文.com". Without words, every domain matches.
 */
export function matchesWords(name: string, words = ''): boolean {
  const asked = wordsOf(words);
  return asked.length === 0 || asked.some((word) => name.includes(word) || shown(name).includes(word));
}

/** The patterns for the first label of a domain. The keys are the codes of the condition `ymgc`. */
const KINDS: Readonly<Record<string, RegExp>> = {
  1: /^\d+$/,
  2: /^[a-z]+$/,
  3: /^(?=.*\d)(?=.*[a-z-])[a-z\d-]+$/,
  4: /[^a-z\d-]/,
};

/** The conditions on the domain name, which all lists have. */
export function nameConditions<Row>(nameOf: (row: Row) => string): Conditions<Row> {
  const kinds = Object.entries(KINDS).map(([code, kind]) => [
    code,
    (row: Row) => kind.test(labelOf(nameOf(row))),
  ]);
  return {
    gjz_cha: (row, value, { gjz_wz1: atStart, gjz_wz2: atEnd }) => {
      if (!atStart && !atEnd) return matchesWords(nameOf(row), value);
      const label = labelOf(nameOf(row));
      const fits = (word: string) => (atStart && label.startsWith(word)) || (atEnd && label.endsWith(word));
      return wordsOf(value).some(fits);
    },
    gjz_wz1: () => true,
    gjz_wz2: () => true,
    gjz_chab: (row, value, { ymbhfs }) => {
      if (ymbhfs !== '2') throw new BadRequest('words that a name must not have come with ymbhfs 2');
      return !matchesWords(nameOf(row), value);
    },
    ymbhfs: () => true,
    ymhz: oneOf((row) => suffixOf(nameOf(row))),
    ymgc: byCode(Object.fromEntries(kinds) as Readonly<Record<string, (row: Row) => boolean>>),
    ...numberRange('ymcd', (row) => labelOf(nameOf(row)).length),
    ...numberRange('jznl', (row) => historyOf(nameOf(row)).years),
    jzls: byCode({
      1: (row) => historyOf(nameOf(row)).archived,
      2: (row) => historyOf(nameOf(row)).filed,
    }),
  };
}

/**
 * Sorts the rows by the code in the request field `jgpx`. The codes 1 and 2 stand for the first of the `measures`, 3
 * and 4 for the second, and so on. Odd codes sort in ascending order, even codes in descending order.
 * The field `jgpx2` also asks for a descending order. If `jgpx` is missing, `jgpx2` reverses the rows. If `jgpx` is
 * odd, the two fields contradict each other, and the request is invalid.
 */
export function sortRows<Row>(
  rows: Row[],
  { jgpx = '', jgpx2 }: Form,
  measures: readonly ((row: Row) => number)[],
): Row[] {
  if (!jgpx) return jgpx2 ? rows.reverse() : rows;
  const code = whole(jgpx) - 1;
  const of = measures[Math.floor(code / 2)];
  const isReversed = code % 2 === 1;
  if (!of || (jgpx2 && !isReversed)) throw new BadRequest(`there is no order ${jgpx} with jgpx2 "${jgpx2}"`);
  rows.sort((a, b) => of(a) - of(b));
  return isReversed ? rows.reverse() : rows;
}
